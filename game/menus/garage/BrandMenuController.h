#pragma once
// BrandMenuController: the player names his company and designs what its buses wear. The bus on the stage follows his
// finger; it is all his once it is saved. The first design is free, another one costs gems.
//
//   controller->UpdateScreen(screens::branding, ScreenParameter::OpenExclusive().SetData(true));  // the first one

#include "engine/ui/Controls.h"
#include "engine/ui/InputField.h"
#include "game/menus/garage/BrandColorDataSo.h"
#include "game/ui/buttons/CardButtonsSelector.h"
#include "game/ui/ride/NamedTabs.h"
#include "game/ui/screens/CanvasScreen.h"
#include "game/ui/widgets/ColorPicker.h"
#include "game/world/builders/BusLivery.h"

namespace menus {

// A pattern on the carousel.
class PatternSampleCard : public engine::Component {
    COMPONENT(PatternSampleCard, Component)

public:
    static constexpr engine::Vector2 size{248.0f, 204.0f};

    static void Build(ui::CardButton& sample);

    engine::Ref<engine::Image> patternIcon; // a bus that wears it
    engine::Ref<engine::Label> title;
    int patternId = 0;
    FIELDS(patternIcon, title, patternId)
};

class BrandMenuController : public ui::CanvasScreen {
    COMPONENT(BrandMenuController, CanvasScreen)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    static constexpr int changePrice = 5; // gems

    static void Build(engine::SceneObject& root);

    static inline engine::Event<> OnBrandCreated; // the first one

    // Initials, or the first letters of a single word.
    static constexpr int longestShortName = 12; // letters, for front and back
    static std::string GetShortName(const std::string& fullName);
    static std::string GetWebsite(const std::string& fullName);

    Ref<engine::Image> _companyIcon; // the badge that he chose for it
    Ref<engine::InputField> _companyFullName;
    Ref<engine::InputField> _companyShortName;
    Ref<engine::Label> _companyWebsite;
    Ref<ui::NamedTabs> _colorTabs;                             // body, pattern, name
    std::vector<Ref<ui::CardButtonsSelector>> _colorSelectors; // their presets
    Ref<ui::ColorPicker> _colorPicker;
    Ref<ui::CardButtonsSelector> _patternSelector;
    Ref<engine::Button> _changeBrandBtn;
    Ref<engine::Button> _createBtn;
    Ref<engine::Button> _takeScreenshotBtn;
    FIELDS(_companyIcon, _companyFullName, _companyShortName, _companyWebsite, _colorTabs, _colorSelectors,
           _colorPicker, _patternSelector, _changeBrandBtn, _createBtn, _takeScreenshotBtn)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnCloseStart() override;

private:
    void WhenPaused(bool isPaused);
    void LogExit(const char* way);

    // --- Choosing ---

    void OnColorTab(int tab);
    void OnColorSelected(Ref<ui::CardButton> card);
    void OnColorPicked(engine::Color color, float h, float s, float v);
    void OnPatternSelected(Ref<ui::CardButton> card);
    void OnEndEdit(const std::string& fullName);
    void OnShortNameEditComplete(const std::string& shortName);
    void GendrateRandomName();
    void SetColor(engine::Color color); // of the open tab
    engine::Color GetColor() const;

    // --- Showing ---

    void ShowBus();
    void ShowPatterns();
    void Photograph(PatternSampleCard& card) const;
    void EachFrame();
    void RefreshChangeState();
    bool HasBrandChanges() const;

    // --- Keeping ---

    bool IsNamed() const; // or he is told
    void CreateBrand();
    void ChangeBrand();
    void Save();
    void TakeScreenShot();
    void Leave();

    world::BusLivery _shown;
    world::BusLivery _saved;
    double _photographAt = 0.0; // when nothing has moved for a while; 0 when the cards are as the bus
    bool _isCreating = false;
    bool _isExitLogged = true;
    bool _isPhotographing = false; // and comes back to what he was trying on
};

} // namespace menus
