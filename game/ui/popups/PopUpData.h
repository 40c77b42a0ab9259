#pragma once
// PopUpData: what the shared pop-up says and what its buttons do. ShowPopUp opens it over the present screens.
//
//   ShowPopUp(*controller, PopUpData::Ok("Insufficient Cash", "You need more cash to buy this item!", {}, "OK"));
//   ShowPopUp(*controller, PopUpData::YesAndNo("Sell bus", "Are you sure?", [this] { Sell(); }, "Sell", "Keep")
//                              .SetWaring(true));
//
// Every button closes the pop-up after its callback has run. What is asked for while it is open is shown after it, in
// the order of the requests; a question that is about to be asked isn't asked twice.

#include "engine/scene/Routine.h"
#include "game/ui/buttons/Price.h"

#include <functional>
#include <string>

namespace ui {

class CanvasScreenControllerSO;

struct PopUpData {
    using Callback = std::function<void()>;

    std::string title;
    std::string message; // may hold pictures and one small text at a picture: see PopUpText.h
    std::string confirmButtonText;
    std::string cancelButtonText; // empty hides the button
    Callback onConfirm;
    Callback onCancel;
    Callback onClose;     // of the cross in the corner
    bool warning = false; // keys begin on the other answer then, if there is one; so they do before a purchase
    std::optional<Cost> price = {};       // that the message names, and its Yes pays
    std::optional<Cost> confirmCost = {}; // or the buttons themselves have one
    std::optional<Cost> cancelCost = {};

    static PopUpData Ok(std::string title, std::string message, Callback onOk, std::string okText);
    static PopUpData YesAndNo(std::string title, std::string message, Callback onYes, Callback onNo,
                              std::string yesText, std::string noText);
    static PopUpData YesAndNo(std::string title, std::string message, Callback onYes, std::string yesText,
                              std::string noText);

    PopUpData SetWaring(bool status);
    PopUpData SetOnCloseAction(Callback callback);
    PopUpData SetPrice(const Cost& cost); // else an error is logged once its Yes sells something
};

// With a picture: "Store", "TruckSlot", "Headquaters" or "EmployeeSlot".
struct PopUpDataWithImage {
    std::string title;
    std::string message;
    std::string spriteId;
    std::string confirmButtonText;
    std::function<void()> onConfirm;

    static PopUpDataWithImage Ok(std::string title, std::string message, std::string spriteId,
                                 std::function<void()> onOk, std::string okText);
};

engine::Task<bool> ShowPopUp(CanvasScreenControllerSO& controller, PopUpData data);
engine::Task<bool> ShowPopUp(CanvasScreenControllerSO& controller, PopUpDataWithImage data);

} // namespace ui
