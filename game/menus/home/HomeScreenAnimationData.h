#pragma once
// HomeScreenAnimationData: the parts of a panel on the home screen, as the company's or the bus's, that slide and fade
// in one after the other. It knows where they rest, begin, and how to show them; the home screen says when.

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiTweens.h"
#include "game/foundation/helpers/CommonFunctions.h"
#include "game/menus/HomeScreenAnimation.h"

#include <string>
#include <vector>

namespace menus {

GAME_ENUM(HomeScreenAnimationType, int, Company, Truck)

namespace home {

template <class T>
using Part = foundation::AnimData<engine::Ref<T>>;

template <class T>
void RecordPosition(Part<T>& part) {
    const engine::Vector2 place = part.data->template GetComponent<engine::RectTransform>()->GetAnchoredPosition();
    part.position = {place.x, place.y, 0};
}

template <class T>
void Return(const Part<T>& part) {
    part.data->template GetComponent<engine::RectTransform>()->SetAnchoredPosition({part.position.x, part.position.y});
}

template <class T>
void SetStatus(const Part<T>& part, bool status) {
    foundation::CommonFunctions::SetCanvasGroupStatus(part.canvasGroup, status);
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
        if (icon.data) {
            home::RecordPosition(icon);
        }
    }

    void SetInActivePositon() {
        menus::HomeScreenAnimation::SetInActivePositon(card);
        menus::HomeScreenAnimation::SetInActivePositon(icon);
    }

    void ResetPosition() {
        home::Return(card);
        if (icon.data) {
            home::Return(icon);
        }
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
            menus::HomeScreenAnimation::SetInActivePositon(button);
        }
        menus::HomeScreenAnimation::SetInActivePositon(headerName);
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
