#pragma once
// ObjectiveDefinitionSO: an objective in steps, as data. ObjectiveSystem finds it by id, ObjectiveHUD shows its
// progress.

#include "engine/assets/DataAsset.h"
#include "engine/scene/Component.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"

#include <map>
#include <vector>

namespace ui {

GAME_ENUM(ObjectiveStepType, int, Counter, Timer, Checkbox)

struct ObjectiveStepDefinition {
    std::string stepTitle;
    ObjectiveStepType stepType = ObjectiveStepType::Counter;
    int targetCount = 1;
    float durationSeconds = 10.0f;
    bool showProgressBar = true;

    RECORD(ObjectiveStepDefinition, stepTitle, stepType, targetCount, durationSeconds, showProgressBar)
};

class ObjectiveDefinitionSO : public engine::DataAsset {
    DATA_ASSET(ObjectiveDefinitionSO, DataAsset)

public:
    std::string objectiveId;
    std::string title;
    std::vector<ObjectiveStepDefinition> steps;
    FIELDS(objectiveId, title, steps)
};

class ObjectiveSystem : public engine::Component {
    COMPONENT(ObjectiveSystem, Component)

public:
    std::vector<engine::Ref<ObjectiveDefinitionSO>> defs;             // of two with one id the later one counts
    std::map<std::string, engine::Ref<ObjectiveDefinitionSO>> lookup; // by id, made at run time
    FIELDS(defs)

private:
    void WhenCreated();
};

class ObjectiveHUD : public engine::Component {
    COMPONENT(ObjectiveHUD, Component)

public:
    engine::Ref<engine::Label> title;
    engine::Ref<engine::Label> detail;
    engine::Ref<engine::Slider> progress;
    FIELDS(title, detail, progress)

    void UpdateUI(std::string newTitle, std::string newDetail, float newProgress);
};

} // namespace ui
