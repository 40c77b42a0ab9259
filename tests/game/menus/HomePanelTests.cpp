#include "engine/World.h"
#include "engine/ui/Canvas.h"
#include "game/menus/home/HomeDecorations.h"
#include "game/menus/home/HomeScreenAnimationData.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace menus;
using foundation::Edge;

namespace {

class HomePanels : public testing::Test {
protected:
    HomePanels() {
        canvas = &SceneObject::Create("Canvas");
        canvas->AddComponent<Canvas>();
    }

    ~HomePanels() override { World::Clear(); }

    template <class T>
    foundation::AnimData<Ref<T>> MakePart(Vector2 place, Edge edge) {
        SceneObject& object = canvas->AddChild("Part");
        T& part = object.AddComponent<T>();
        object.GetComponent<RectTransform>()->SetAnchoredPosition(place);
        return {&part, &object.AddComponent<CanvasGroup>(), {}, {}, {}, edge};
    }

    template <class T>
    static Vector2 GetPlace(const foundation::AnimData<Ref<T>>& part) {
        return part.data->template GetComponent<RectTransform>()->GetAnchoredPosition();
    }

    SceneObject* canvas;
};

} // namespace

TEST_F(HomePanels, LeaveTheirPlaceAndReturn) {
    HomeScreenAnimationData<int> panel;
    panel.button = MakePart<Button>({10, 20}, Edge::Left);
    panel.icon = MakePart<Image>({30, 0}, Edge::Top);
    panel.text = MakePart<Label>({40, 0}, Edge::Top);
    panel.headerName = MakePart<Label>({50, 60}, Edge::Top);
    panel.topBarInfo = MakePart<Label>({70, 0}, Edge::Top);
    panel.topAnimationDatas.emplace_back().card = MakePart<Image>({80, 90}, Edge::Bottom); // without an icon

    panel.SetPositions(true);
    panel.SetCanvasStatus(false);
    EXPECT_EQ(GetPlace(panel.button), (Vector2{-490, 20}));
    EXPECT_EQ(panel.button.movePosition, (Vector3{510, 20, 0}));
    EXPECT_EQ(GetPlace(panel.headerName), (Vector2{50, 560}));
    EXPECT_EQ(GetPlace(panel.topAnimationDatas[0].card), (Vector2{80, -410}));
    EXPECT_EQ(GetPlace(panel.icon), (Vector2{30, 0}));
    panel.ResetPosition();
    EXPECT_EQ(GetPlace(panel.button), (Vector2{10, 20}));
    EXPECT_EQ(GetPlace(panel.topAnimationDatas[0].card), (Vector2{80, 90}));

    // Later only the info fades, and the button stays.
    World::StepFor(0.2);
    panel.SetCanvasStatus(true);
    panel.SetInActivePositon(false);
    World::StepFor(0.2);
    EXPECT_EQ(GetPlace(panel.button), (Vector2{10, 20}));
    EXPECT_EQ(panel.icon.canvasGroup->alpha, 1.0f);
    EXPECT_EQ(panel.topBarInfo.canvasGroup->alpha, 0.0f);
}

TEST_F(HomePanels, BusesOfTheShowroomDrivePast) {
    using namespace garage;
    Sprite buses[] = {Sprite("first", std::vector<SpriteShape>()), Sprite("second", std::vector<SpriteShape>())};
    GarageInfo& garage = CreateAsset<GarageInfo>("Garage");
    garage.brandInfo = &CreateAsset<BrandInfoSO>("Brands"); // knows none of them

    canvas->SetActive(false);
    auto& strip = canvas->AddChild("Strip").AddComponent<HomeScreenShowroomAnimation>();
    strip.truckIcon = &canvas->AddChild("Bus").AddComponent<Image>();
    strip.truckPrice = &canvas->AddChild("Price").AddComponent<Label>();
    strip.garageInfo = &garage;
    for (Sprite& bus : buses) {
        VehicleSO& model = CreateAsset<VehicleSO>(bus.name);
        model.vehicleIcon = &bus;
        model.priceData.buyingValue = 125000;
        strip.trucks.emplace_back(&model);
    }
    canvas->SetActive(true);
    World::StepFor(0.1);
    EXPECT_TRUE(strip.truckIcon->GetSprite());

    World::StepFor(3.5);
    const Ref<Sprite> shown = strip.truckIcon->GetSprite();
    EXPECT_TRUE(shown);
    EXPECT_EQ(strip.truckPrice->GetText(), "1,25,000");
    World::StepFor(0.5);
    EXPECT_NEAR(strip.truckIcon->GetObject().GetLocalPosition().x, -96.0f, 0.1f);
    World::StepFor(4.0);
    EXPECT_FALSE(strip.truckIcon->GetSprite() == shown);
}

TEST_F(HomePanels, ArrowsBobBetweenTheirLimits) {
    SceneObject& main = SceneObject::Create("Arrow");
    main.SetLocalPosition({0, 5.5f, 0});
    SceneObject& object = SceneObject::Create("Marker");
    object.SetActive(false);
    TruckMarkerAnim& marker = object.AddComponent<TruckMarkerAnim>();
    marker.arrowMain = &main;
    object.SetActive(true);
    float lowest = 9.0f;
    float highest = 0.0f;
    for (int i = 0; i < 300; ++i) {
        World::Step();
        lowest = std::min(lowest, main.GetLocalPosition().y);
        highest = std::max(highest, main.GetLocalPosition().y);
    }
    EXPECT_NEAR(lowest, 4.9f, 0.11f);
    EXPECT_NEAR(highest, 6.1f, 0.11f);
}
