#pragma once
// HomeScreenAnimationData: the parts of a panel on the home screen, as the company's or the bus's, that slide and fade
// in one after the other. It knows where they rest, begin, and how to show them; the home screen says when.

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiTweens.h"
#include "game/foundation/helpers/CanvasGroups.h"
#include "game/foundation/structures/AnimData.h"
#include "game/ui/Theme.h"

#include <string>
#include <vector>

namespace menus {

GAME_ENUM(HomeScreenAnimationType, int, Company, Truck)

namespace home {

template <class T>
using Part = foundation::AnimData<engine::Ref<T>>;

// A button with a strip of white paper above. What moves on that is seen only there.
struct StripButton {
    engine::SceneObject& strip;
    engine::Button& button;
};
StripButton AddStripButton(engine::SceneObject& row, const char* name, const char* text, ui::Icon icon);

// From a corner none: such a part begins at the origin.
engine::Vector3 GetWayTo(foundation::Edge edge);

// Moves a part off its place towards its edge, and notes where it is now and what lies as far on the other side.
template <class T>
void SetInActivePositon(Part<T>& part) {
    if (!part.data) {
        return;
    }
    const engine::Vector3 way = GetWayTo(part.edge);
    const bool isPlain = way != engine::Vector3();
    part.intialPosition = isPlain ? part.position + way : engine::Vector3();
    part.movePosition = isPlain ? part.position - way : engine::Vector3();
    part.data->template GetComponent<engine::RectTransform>()->SetAnchoredPosition(
        {part.intialPosition.x, part.intialPosition.y});
}

template <class T>
void Slide(const Part<T>& part, engine::Vector3 place, float alpha, float seconds) {
    engine::AnchoredMoveTo(*part.data->template GetComponent<engine::RectTransform>(), {place.x, place.y}, seconds)
        .SetUnscaled();
    engine::FadeTo(*part.canvasGroup, alpha, seconds).SetUnscaled();
    part.canvasGroup->interactable = part.canvasGroup->blocksPointers = alpha > 0.0f;
}

// In over its edge, and out over the opposite one.
template <class T>
void Enter(const Part<T>& part, float seconds) {
    part.data->template GetComponent<engine::RectTransform>()->SetAnchoredPosition(
        {part.intialPosition.x, part.intialPosition.y});
    Slide(part, part.position, 1.0f, seconds);
}

template <class T>
void Exit(const Part<T>& part, float seconds) {
    Slide(part, part.movePosition, 0.0f, seconds);
}

// Parts that a panel doesn't have are passed over.
template <class T>
void RecordPosition(Part<T>& part) {
    if (!part.data) {
        return;
    }
    const engine::Vector2 place = part.data->template GetComponent<engine::RectTransform>()->GetAnchoredPosition();
    part.position = {place.x, place.y, 0};
}

template <class T>
void Return(const Part<T>& part) {
    if (!part.data) {
        return;
    }
    part.data->template GetComponent<engine::RectTransform>()->SetAnchoredPosition({part.position.x, part.position.y});
}

template <class T>
void SetStatus(const Part<T>& part, bool status) {
    foundation::SetCanvasGroupStatus(part.canvasGroup, status);
}

template <class T>
void FadeAway(const Part<T>& part) {
    if (part.canvasGroup) {
        engine::FadeTo(*part.canvasGroup, 0.0f, 0.1f);
    }
}

} // namespace home

// A card in the panel's head. `Id` says what it stands for.
template <class Id>
struct HomeScreenHeaderAnimationData {
    Id id{};
    home::Part<engine::Image> card;
    home::Part<engine::Image> icon; // some have none
    std::string name;
    bool isChangable = false;

    RECORD(HomeScreenHeaderAnimationData, id, card, icon, name, isChangable)

    void SetPositions() {
        home::RecordPosition(card);
        home::RecordPosition(icon);
    }

    void SetInActivePositon() {
        home::SetInActivePositon(card);
        home::SetInActivePositon(icon);
    }

    void ResetPosition() {
        home::Return(card);
        home::Return(icon);
    }

    void SetCardActiveStatus(bool status) { home::SetStatus(card, status); }
    void SetIconActiveStatus(bool status) { home::SetStatus(icon, status); }

    void SetInfoCanvasActiveStatus(bool status) {
        SetCardActiveStatus(status);
        SetIconActiveStatus(status);
    }
};

template <class Id>
struct HomeScreenAnimationData {
    HomeScreenAnimationType homeScreenAnimationType = HomeScreenAnimationType::Company;
    home::Part<engine::Button> button;
    home::Part<engine::Image> icon;
    home::Part<engine::Label> text;
    home::Part<engine::Label> headerName;
    home::Part<engine::Label> topBarInfo;
    std::vector<HomeScreenHeaderAnimationData<Id>> topAnimationDatas;

    RECORD(HomeScreenAnimationData, homeScreenAnimationType, button, icon, text, headerName, topBarInfo,
           topAnimationDatas)

    // Notes where all parts rest, and puts them where they begin.
    void SetPositions(bool isFirstTime) {
        home::RecordPosition(button);
        home::RecordPosition(text);
        home::RecordPosition(icon);
        home::RecordPosition(headerName);
        home::RecordPosition(topBarInfo);
        for (auto& header : topAnimationDatas) {
            header.SetPositions();
        }
        SetInActivePositon(isFirstTime);
    }

    // After the first time the button, the icon and the text stay as they are.
    void SetInActivePositon(bool isFirstTime) {
        home::FadeAway(topBarInfo);
        if (isFirstTime) {
            home::FadeAway(icon);
            home::FadeAway(text);
            home::SetInActivePositon(button);
        }
        home::SetInActivePositon(headerName);
        for (auto& header : topAnimationDatas) {
            header.SetInActivePositon();
        }
    }

    void ResetPosition() {
        home::Return(button);
        home::Return(text);
        home::Return(icon);
        home::Return(headerName);
        home::Return(topBarInfo);
        for (auto& header : topAnimationDatas) {
            header.ResetPosition();
        }
    }

    void SetButtonCanvasStatus(bool status) { home::SetStatus(button, status); }
    void SetIconCanvasStatus(bool status) { home::SetStatus(icon, status); }
    void SetTextActiveStatus(bool status) { home::SetStatus(text, status); }
    void SetHeaderActiveStatus(bool status) { home::SetStatus(headerName, status); }
    void SetInfoActiveStatus(bool status) { home::SetStatus(topBarInfo, status); }

    // Visible and usable, or neither.
    void SetCanvasStatus(bool status) {
        SetButtonCanvasStatus(status);
        SetIconCanvasStatus(status);
        SetTextActiveStatus(status);
        SetHeaderActiveStatus(status);
        SetInfoActiveStatus(status);
        for (auto& header : topAnimationDatas) {
            header.SetInfoCanvasActiveStatus(status);
        }
    }
};

} // namespace menus
