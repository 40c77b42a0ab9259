#pragma once
// MilestoneCompleteMessagePopUp: a strip at the top of the screen that tells of a task of the career that is done. Menu
// and ride have one each.

#include "engine/animation/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace career {
struct TaskSO;
}
namespace engine {
class Scene;
}

namespace gameflow {

class MilestoneCompleteMessagePopUp : public engine::Component {
    COMPONENT(MilestoneCompleteMessagePopUp, Component)

public:
    static MilestoneCompleteMessagePopUp& Add(engine::Scene& scene);

    engine::Ref<engine::RectTransform> strip;
    engine::Ref<engine::CanvasGroup> _detailCanvas;
    engine::Ref<engine::RectTransform> _milestoneTitle;
    engine::Ref<engine::Image> _icon;
    engine::Ref<engine::Label> _taskText;
    engine::Ref<engine::Label> _taskCount;
    FIELDS(strip, _detailCanvas, _milestoneTitle, _icon, _taskText, _taskCount)

    // Not during the first two rides, which have enough to tell. One that still shows gives way, and all wait for
    // questions and celebrations.
    void OnMilestoneTaskCompleted(const career::TaskSO& task);

private:
    void WhenEnabled();
    void WhenDisabled();
    void EachFrame();
    void Play();
    void Hide();

    engine::Ref<engine::Sequence> _animeSeq;
    bool _isDue = false;
    float _calmFor = 0.0f; // seconds in which nothing was asked or celebrated
};

} // namespace gameflow
