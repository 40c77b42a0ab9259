#pragma once
// ScreenParameter: what is to be done with a screen, and how it is to be left again.
//
//   controller->UpdateScreen(screens::store, ScreenParameter::OpenExclusive().SetAppear(Appear::Right));

#include "engine/core/Fields.h"
#include "game/ui/screens/ScreenData.h"

namespace ui {

// The first six open, the others close. "Focus" makes a screen the active one and enters it in the history.
GAME_ENUM(Instruction, int,
          OpenAndFocus,          //
          Toggle,                // closes it when it is open
          OpenExclusive,         // closes all others but its parents first
          OpenAdditive,          // over the others, without focus
          OpenWithTransition,    // as OpenAndFocus
          OpenIfNotOpen,         // as OpenAndFocus
          CloseAndFocusPrevious, // and opens that again if it was closed
          CloseAll,              // and opens the default screen
          CloseWithTransition,   // the history stays as it is, the screen on its top gets the focus
          CloseIfOpen,           // as CloseWithTransition
          CloseAdditive)         // history and focus stay as they are

// From where a screen comes in. None fades it in, Center lets it grow.
GAME_ENUM(Appear, int, None, Center, Bottom, Top, Left, Right)

struct ScreenParameter {
    Instruction openInstruction = Instruction::OpenAndFocus;
    Instruction closeInstruction = Instruction::OpenAndFocus;
    bool open = false; // which of the two is carried out
    Appear appear = Appear::None;
    float speed = 0.25f;       // seconds that the screen takes to come in
    bool clearHistory = false; // first, down to the default screen
    ScreenData data;           // for the screen

    // --- To open a screen; going back then closes it in the way that fits ---

    static ScreenParameter Default() { return Create(Instruction::OpenAndFocus, Instruction::OpenAndFocus); }
    static ScreenParameter OpenExclusive() {
        return Create(Instruction::OpenExclusive, Instruction::CloseAndFocusPrevious);
    }
    static ScreenParameter OpenAdditive() { return Create(Instruction::OpenAdditive, Instruction::CloseAdditive); }
    static ScreenParameter OpenAndFocus() {
        return Create(Instruction::OpenAndFocus, Instruction::CloseAndFocusPrevious);
    }

    // --- To close one ---

    static ScreenParameter CloseAdditive() {
        return Create(Instruction::OpenAndFocus, Instruction::CloseAdditive).SetOpen(false);
    }
    static ScreenParameter CloseAndFocusPrevious() { return OpenAndFocus().SetOpen(false); }

    // Opens.
    static ScreenParameter Create(Instruction openInstruction, Instruction closeInstruction);
    // Closes unless SetOpen(true) follows.
    static ScreenParameter Create(Instruction openInstruction, Instruction closeInstruction, Appear appear,
                                  float speed = 0.25f, bool clearHistory = false, ScreenData data = {});

    // Each changes this parameter and returns a copy of it.
    ScreenParameter SetAppear(Appear value);
    ScreenParameter SetSpeed(float seconds);
    ScreenParameter SetData(ScreenData value);
    ScreenParameter SetClearHistory(bool value);
    ScreenParameter SetOpen(bool value);

    // The one that is carried out.
    Instruction GetInstruction() const { return open ? openInstruction : closeInstruction; }

    RECORD(ScreenParameter, openInstruction, closeInstruction, open, appear, speed, clearHistory)
};

} // namespace ui
