#pragma once
// JobMenuProgressBar: how near the player is to his next goal, and in dots how near the chosen job brings
// him. The board shows one of two at a time: the way to the first bus, or to the next level.

#include "engine/ui/Controls.h"
#include "game/jobs/records/JobLevelData.h"
#include "game/ui/ride/Amounts.h"

#include <optional>

namespace menus {

class JobMenuProgressBar : public engine::Component {
public:
    template <class T>
    using Ref = engine::Ref<T>;

    // It fills from nothing when it is shown for the first time.
    void Show();
    void Hide();
    void SetPreviewJob(const jobs::JobLevelData& job);

    Ref<ui::PreviewBar> _bar;
    float _fillDuration = 0.5f; // seconds

protected:
    virtual bool HasSourceChanged() const = 0; // since it was displayed
    virtual void UpdateDisplay() = 0;
    // Shares of the goal, 0..1.
    virtual float GetCurrentFill() const = 0;
    virtual float GetFillAfter(const jobs::JobLevelData& job) const = 0;

    void EachFrame();
    void WhenDisabled();
    void SetBarsInstant(float fill);

private:
    void Refresh();
    float GetGhostFill() const;
    void TweenBars();

    std::optional<jobs::JobLevelData> _previewJob;
    bool _isShown = false;
    bool _hasShownOnce = false;
};

class BuyFirstBusProgress : public JobMenuProgressBar {
    COMPONENT(BuyFirstBusProgress, JobMenuProgressBar)

public:
    static BuyFirstBusProgress& Add(engine::SceneObject& parent);

    int _targetCash = 0; // what the cheapest bus costs
    Ref<engine::Label> _cashText;
    Ref<engine::Button> _buyBusButton; // shown when there is enough
    engine::Event<> OnBuyBusClicked;
    FIELDS(_bar, _fillDuration, _targetCash, _cashText, _buyBusButton, OnBuyBusClicked)

private:
    void WhenCreated();
    bool HasSourceChanged() const override;
    void UpdateDisplay() override;
    float GetCurrentFill() const override { return GetFill(static_cast<float>(_shownCash)); }
    float GetFillAfter(const jobs::JobLevelData& job) const override {
        return GetFill(static_cast<float>(_shownCash) + job.reward);
    }
    float GetFill(float cash) const;

    int _shownCash = -1;
};

class MasterLevelProgress : public JobMenuProgressBar {
    COMPONENT(MasterLevelProgress, JobMenuProgressBar)

public:
    static MasterLevelProgress& Add(engine::SceneObject& parent);

    Ref<engine::Label> _currentLevelText;
    Ref<engine::Label> _currentXpText; // "450/500 XP"
    FIELDS(_bar, _fillDuration, _currentLevelText, _currentXpText)

private:
    bool HasSourceChanged() const override;
    void UpdateDisplay() override;
    float GetCurrentFill() const override { return GetFill(_shownXp); }
    float GetFillAfter(const jobs::JobLevelData& job) const override { return GetFill(_shownXp + job.xpCount); }
    float GetFill(int xp) const;

    int _shownLevel = -1;
    int _shownXp = -1;
    int _requiredXp = 0;
    bool _isMaxLevel = false;
};

} // namespace menus
