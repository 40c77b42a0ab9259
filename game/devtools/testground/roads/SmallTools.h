#pragma once
// Tester: a panel that writes names of places in the letters of their states. Screenshot: numbered pictures of twice
// the screen's size, with S.

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/world/names/LocalizationManager.h"

namespace devtools {

class Tester : public engine::Component {
    COMPONENT(Tester, Component)

public:
    // On a canvas.
    static Tester& Add(engine::SceneObject& screen);

    engine::Ref<engine::Label> englishText;
    engine::Ref<engine::Label> localizationText;
    engine::Ref<world::LocalizationInfo> localizationInfo;
    engine::Ref<engine::Button> tamilButton;
    engine::Ref<engine::Button> teluguButton;
    engine::Ref<engine::Button> hindiButton;
    FIELDS(englishText, localizationText, localizationInfo, tamilButton, teluguButton, hindiButton)

    void ChangeTextToTamil() { ChangeText(world::LanguageType::Tamil); }
    void ChangeTextToTelugu() { ChangeText(world::LanguageType::Telugu); }
    void ChangeTextToHindi() { ChangeText(world::LanguageType::Hindi); }

private:
    void WhenStarted();
    engine::Ref<world::LocalizationSO> FindSO(world::LanguageType languageType) const; // none without one
    void ChangeText(world::LanguageType language); // any name of its table; without one nothing changes
};

// In the data folder's "pictures". None is ever written over.
class Screenshot : public engine::Component {
    COMPONENT(Screenshot, Component)

private:
    void EachFrame();
};

} // namespace devtools
