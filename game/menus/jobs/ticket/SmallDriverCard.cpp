#include "game/menus/jobs/ticket/SmallDriverCard.h"

#include "game/career/player/AvatarInfo.h"
#include "game/foundation/helpers/Placing.h"
#include "game/menus/jobs/DriverPortraits.h"
#include "game/ui/buttons/CardLooks.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/widgets/WidgetLooks.h"

using namespace engine;
using namespace ui;

namespace menus {

COMPONENT_CODE(SmallDriverCard)

static constexpr float faceSize = 118.0f;

void SmallDriverCard::Build(CardButton& sample) {
    SmallDriverCard& card = sample.GetObject().AddComponent<SmallDriverCard>();
    SceneObject& content = GetCardContent(sample);
    card.driverImage = &content.AddChild("Face");
    FixSize(card.driverImage->AddComponent<RectTransform>(), {faceSize, faceSize});
    card.driverNameText = &FillRow(AddLine(content, " ", 28.0f, colors::ink));
    CenterText(*card.driverNameText);
    Image& lock = AddIcon(sample.GetObject(), Icon::Lock, 40.0f, colors::softInk);
    lock.GetComponent<RectTransform>()->Place({1, 1}, {-12, -12}, {40, 40});
    card.lockIcon = &lock.GetObject();
}

SceneObject& SmallDriverCard::Clear(const std::string& name, bool isLocked) {
    foundation::DestroyAllChild(*driverImage);
    driverNameText->SetText(name);
    lockIcon->SetActive(isLocked);
    return *driverImage;
}

void SmallDriverCard::ShowPlayer() {
    isAdd = false;
    employeeID = company::EmployeeID::None;
    Image& face = Clear("You", false).AddChild("Avatar").AddComponent<Image>();
    face.takesPointers = false;
    face.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {faceSize, faceSize});
    face.SetSprite(career::GetPlayersFace());
}

void SmallDriverCard::ShowDriver(const company::EmployeeSO& driver, bool isDriving) {
    isAdd = false;
    employeeID = driver.employeeID;
    AddPortrait(Clear(driver.employeeName, isDriving), driver, faceSize);
}

void SmallDriverCard::ShowAdd() {
    isAdd = true;
    employeeID = company::EmployeeID::None;
    AddIcon(Clear("Add", false), Icon::Plus, 76.0f, colors::softInk)
        .GetComponent<RectTransform>()
        ->Place({0.5f, 0.5f}, {}, {76, 76});
}

} // namespace menus
