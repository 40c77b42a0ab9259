#include "game/menus/jobs/JobMenuProgressBar.h"

#include "engine/animation/Tween.h"
#include "engine/core/Format.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/garage/GarageInfo.h"
#include "game/ui/ride/RideParts.h"

#include <algorithm>

using namespace engine;
using career::LevelSystemSO;
using career::PlayerData;
using foundation::CashFormatUtility;
using jobs::JobLevelData;

namespace menus {

namespace colors = ui::colors;

COMPONENT_CODE(BuyFirstBusProgress)
COMPONENT_CODE(MasterLevelProgress)

// --- JobMenuProgressBar ---

void JobMenuProgressBar::Show() {
    if (!_hasShownOnce) {
        _hasShownOnce = true;
        SetBarsInstant(0.0f);
    }
    _previewJob.reset();
    _isShown = true;
    GetObject().SetActive(true);
    Refresh();
}

void JobMenuProgressBar::Hide() {
    _previewJob.reset();
    _isShown = false;
    GetObject().SetActive(false);
}

void JobMenuProgressBar::SetPreviewJob(const JobLevelData& job) {
    _previewJob = job;
    if (_isShown) {
        TweenBars();
    }
}

void JobMenuProgressBar::EachFrame() {
    if (_isShown && HasSourceChanged()) {
        Refresh();
    }
}

void JobMenuProgressBar::WhenDisabled() { Tweens::KillOf(*_bar); }

void JobMenuProgressBar::SetBarsInstant(float fill) {
    Tweens::KillOf(*_bar);
    _bar->SetShares(fill, fill);
}

void JobMenuProgressBar::Refresh() {
    UpdateDisplay();
    TweenBars();
}

float JobMenuProgressBar::GetGhostFill() const {
    return _previewJob ? std::max(GetCurrentFill(), GetFillAfter(*_previewJob)) : GetCurrentFill();
}

void JobMenuProgressBar::TweenBars() {
    Tweens::KillOf(*_bar);
    const Ref<ui::PreviewBar> bar = _bar;
    TweenValue(
        &*bar, [bar] { return Vector2{bar->GetShare(), bar->GetNextShare()}; },
        [bar](Vector2 shares) { bar->SetShares(shares.x, shares.y); }, {GetCurrentFill(), GetGhostFill()},
        _fillDuration)
        .SetUnscaled();
}

// --- BuyFirstBusProgress ---

// A line of words over a bar.
static void AddParts(SceneObject& column, JobMenuProgressBar& progress, Color color) {
    LinearLayout& row = ui::AddRow(column, 0.0f);
    ui::FixHeight(row, 22.0f);
    progress._bar = &ui::AddPreviewBar(row.GetObject(), 0.0f, 0.0f, color, 22.0f);
}

static SceneObject& AddProgressColumn(SceneObject& parent) {
    LinearLayout& column = ui::AddColumn(parent, 8.0f);
    column.expandsWidth = true;
    return column.GetObject();
}

BuyFirstBusProgress& BuyFirstBusProgress::Add(SceneObject& parent) {
    SceneObject& column = AddProgressColumn(parent);
    BuyFirstBusProgress& progress = column.AddComponent<BuyFirstBusProgress>();
    progress._targetCash = garage::GarageInfo::Get().truckInfo->GetLowestPrice(garage::BusType::Economy);
    progress._cashText = &ui::AddLine(column, " ", 28.0f, colors::ink);
    AddParts(column, progress, colors::sun);
    progress._buyBusButton = &ui::AddButton(column, "Buy a bus", ui::ButtonKind::Good, ui::Icon::Bus);
    return progress;
}

void BuyFirstBusProgress::WhenCreated() {
    _buyBusButton->OnClicked.Add(this, [this] { OnBuyBusClicked.Raise(); });
}

bool BuyFirstBusProgress::HasSourceChanged() const { return PlayerData::Instance()->cash != _shownCash; }

void BuyFirstBusProgress::UpdateDisplay() {
    _shownCash = PlayerData::Instance()->cash;
    const bool isReached = _shownCash >= _targetCash;
    const std::string target = CashFormatUtility::ToCashFormat(_targetCash);
    _cashText->SetText(isReached ? target + " SAVED!"
                                 : "Your first bus: " + CashFormatUtility::ToCashFormat(_shownCash) + "/" + target);
    _buyBusButton->GetObject().SetActive(isReached && OnBuyBusClicked);
}

float BuyFirstBusProgress::GetFill(float cash) const {
    return std::clamp(cash / static_cast<float>(std::max(_targetCash, 1)), 0.0f, 1.0f);
}

// --- MasterLevelProgress ---

MasterLevelProgress& MasterLevelProgress::Add(SceneObject& parent) {
    SceneObject& column = AddProgressColumn(parent);
    MasterLevelProgress& progress = column.AddComponent<MasterLevelProgress>();
    LinearLayout& row = ui::AddRow(column, 12.0f);
    progress._currentLevelText = &ui::FillRow(ui::AddLine(row.GetObject(), " ", 28.0f, colors::ink));
    progress._currentXpText =
        &ui::AddLine(row.GetObject(), "0000/0000 XP", 28.0f, colors::softInk, false, HorizontalAlignment::Right);
    AddParts(column, progress, colors::sky);
    return progress;
}

bool MasterLevelProgress::HasSourceChanged() const {
    const auto player = PlayerData::Instance();
    return player->gameLevel != _shownLevel || player->gameExp != _shownXp;
}

void MasterLevelProgress::UpdateDisplay() {
    const LevelSystemSO& levels = LevelSystemSO::Get();
    const int level = levels.GetCurrentGameLevel();
    if (_shownLevel >= 0 && level != _shownLevel) {
        SetBarsInstant(0.0f); // the new level grows from nothing
    }
    _shownLevel = level;
    _shownXp = levels.GetCurrentExp();
    _requiredXp = levels.GetLevelExp(level);
    _isMaxLevel = level >= levels.GetMaxLevel();
    _currentLevelText->SetText(Format("Master Level {0}", level));
    _currentXpText->SetText(_isMaxLevel ? "Max Level" : Format("{0}/{1} XP", _shownXp, _requiredXp));
}

float MasterLevelProgress::GetFill(int xp) const {
    if (_isMaxLevel || _requiredXp <= 0) {
        return 1.0f;
    }
    return std::clamp(static_cast<float>(xp) / static_cast<float>(_requiredXp), 0.0f, 1.0f);
}

} // namespace menus
