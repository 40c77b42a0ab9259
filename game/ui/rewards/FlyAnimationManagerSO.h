#pragma once
// FlyAnimationManagerSO: how amounts fly, and the counters that they can fly to. It is the data asset "UI/Fly".
//
// Counters make themselves known while they are enabled: a FlyTransformTarget is where the icons land, a FlyTextTarget
// the number that counts. Of several for one currency the icons take the first that is available, and all numbers
// count.

#include "engine/audio/AudioClip.h"
#include "engine/ui/Label.h"
#include "game/foundation/events/RuntimeSet.h"
#include "game/ui/widgets/UpdateNumbersTextOverTime.h"

#include <map>

namespace ui {

GAME_ENUM(FlyTargetType, int, TransformTarget, TextTarget)

class IFlyAnimationTerget {
public:
    virtual const std::string& GetId() const = 0; // of a currency
    virtual bool IsTargetAvailable() const = 0;
    virtual FlyTargetType GetFlyTargetType() const = 0;
    virtual engine::SceneObject& GetTargetTransform() = 0;
    virtual void UpdateText(const std::string& text) = 0;
    virtual void UpdateText(int amount) = 0;
    // As an amount sets out, and whether nothing newer has been written there since.
    virtual int Announce() = 0;
    virtual bool IsNewest(int announcement) const = 0;

protected:
    ~IFlyAnimationTerget() = default;
};

class FlyAnimationItemSO : public engine::DataAsset {
    DATA_ASSET(FlyAnimationItemSO, DataAsset)

public:
    std::string id;
    engine::Ref<engine::Sprite> itemIcon;
    engine::Ref<engine::AudioClip> burstSound;      // as the icons spring out
    engine::Ref<engine::AudioClip> collectionSound; // as each one lands
    FIELDS(id, itemIcon, burstSound, collectionSound)
};

class FlyAnimationManagerSO : public foundation::RuntimeSet<IFlyAnimationTerget> {
    DATA_ASSET(FlyAnimationManagerSO, RuntimeSet<IFlyAnimationTerget>)

public:
    using Target = engine::Ref<IFlyAnimationTerget>;

    std::vector<engine::Ref<FlyAnimationItemSO>> flyAnimationItems; // one a currency
    // Seconds.
    float burstAnimationTime = 0.5f;
    float flyAnimationTime = 0.8f;
    float counterTime = 1.0f;
    FIELDS(flyAnimationItems, burstAnimationTime, flyAnimationTime, counterTime)

    float GetOverallAnimationTime() const { return burstAnimationTime + flyAnimationTime + 0.1f; }

    bool Add(Target target) override;
    bool Remove(Target target) override;
    // None when nothing on the screen can take it.
    Target TryGetTransformTarget(const std::string& id) const;
    std::vector<Target> TryGetTextTargets(const std::string& id) const;

private:
    using Targets = std::map<std::string, std::vector<Target>>; // by currency, in the order in which they came

    Targets& GetTargetsLike(const Target& target);

    Targets _transformTargets;
    Targets _textTargets;
};

class FlyTextTarget : public engine::Component, public IFlyAnimationTerget {
    COMPONENT(FlyTextTarget, Component)

public:
    engine::Ref<FlyAnimationManagerSO> _uiAnimationSystem;
    std::string _id;
    bool _isTargetAvaiable = true;
    engine::Ref<engine::Label> _updateText;
    FIELDS(_uiAnimationSystem, _id, _isTargetAvaiable, _updateText)

    const std::string& GetId() const override { return _id; }
    bool IsTargetAvailable() const override { return _isTargetAvaiable; }
    FlyTargetType GetFlyTargetType() const override { return FlyTargetType::TextTarget; }
    engine::SceneObject& GetTargetTransform() override { return GetObject(); }
    void UpdateText(const std::string& text) override;
    void UpdateText(int amount) override;
    int Announce() override;
    bool IsNewest(int announcement) const override;

private:
    engine::Ref<UpdateNumbersTextOverTime> GetOwner() const { // none for numbers that only coins write
        return _updateText->GetComponent<UpdateNumbersTextOverTime>();
    }

    void WhenEnabled() { _uiAnimationSystem->Add(this); }
    void WhenDisabled() { _uiAnimationSystem->Remove(this); }
};

class FlyTransformTarget : public engine::Component, public IFlyAnimationTerget {
    COMPONENT(FlyTransformTarget, Component)

public:
    engine::Ref<FlyAnimationManagerSO> _uiAnimationSystem;
    std::string _id;
    bool _isTargetAvaiable = true;
    engine::Ref<engine::SceneObject> targetTransform; // its own object when unset
    FIELDS(_uiAnimationSystem, _id, _isTargetAvaiable, targetTransform)

    const std::string& GetId() const override { return _id; }
    bool IsTargetAvailable() const override { return _isTargetAvaiable; }
    FlyTargetType GetFlyTargetType() const override { return FlyTargetType::TransformTarget; }
    engine::SceneObject& GetTargetTransform() override { return targetTransform ? *targetTransform : GetObject(); }
    void UpdateText(const std::string&) override {}
    void UpdateText(int) override {}
    int Announce() override { return 0; }
    bool IsNewest(int) const override { return true; }

private:
    void WhenEnabled() { _uiAnimationSystem->Add(this); }
    void WhenDisabled() { _uiAnimationSystem->Remove(this); }
};

// Makes a counter's icon and number the targets of a currency.
void AddFlyTargets(engine::SceneObject& icon, engine::Label& number, const std::string& id);

} // namespace ui
