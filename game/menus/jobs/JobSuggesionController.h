#pragma once
// JobSuggesionController: points at one ticket of the job board: a frame around it, a few words above it and an arrow
// towards its pay. The list scrolls there.
//
//   suggestion->Highlight({.jobCard = ticket, .scrollRect = list, .jobLevelData = job,
//                          .jobHighlightData = {.title = "Extra pay", .message = "[company name] needs you"}});

#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "game/jobs/records/JobLevelData.h"

#include <string>

namespace menus {

struct JobHighlightData {
    std::string title;
    std::string message; // "[company name]" stands for the company that lends the bus
};

class JobSuggesionController : public engine::Component {
    COMPONENT(JobSuggesionController, Component)

public:
    struct HighlightParameter {
        engine::Ref<engine::RectTransform> jobCard;
        engine::Ref<engine::ScrollView> scrollRect;
        const jobs::JobLevelData& jobLevelData;
        JobHighlightData jobHighlightData;
    };

    static JobSuggesionController& Add(engine::SceneObject& screen);

    void Highlight(const HighlightParameter& parameter);
    void Hide();
    void TakeBack(); // at once, as before the ticket is destroyed: the frame would go with it
    bool IsOver(const engine::SceneObject& jobCard) const;

    engine::Ref<engine::CanvasGroup> _highLightCanvas;
    engine::Ref<engine::RectTransform> _highlightRect; // lies on the ticket while it shows
    engine::Ref<engine::RectTransform> _arrow;
    engine::Ref<engine::Label> _titleText;
    engine::Ref<engine::Label> _messageText;
    FIELDS(_highLightCanvas, _highlightRect, _arrow, _titleText, _messageText)

private:
    void LayOver(engine::Ref<engine::RectTransform> jobCard);

    engine::RoutineRef _scrolling;
};

} // namespace menus
