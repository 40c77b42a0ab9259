// Pages for what is drawn in great numbers, for pictures inside texts, and for buses on screens.

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "engine/render/SceneLighting.h"
#include "engine/scene/Scene.h"
#include "game/devtools/testground/TestGround.h"
#include "game/devtools/testground/TesterPanel.h"
#include "game/devtools/testground/menus/MenuTesting.h"
#include "game/garage/GarageInfo.h"
#include "game/menus/showroom/TruckShowRoomMenu.h"
#include "game/rendering/instancing/InstanceDrawer.h"
#include "game/ui/Theme.h"
#include "game/vehicle/hud/PassengerDetailsController.h"
#include "game/world/builders/BusAssembly.h"
#include "game/world/builders/HouseBuilder.h"
#include "game/world/builders/TreeBuilder.h"

#include <map>

using namespace engine;
using rendering::InstanceDrawer;
using rendering::InstancePrototype;

namespace devtools {

namespace {

// Draws the trees of all tiles without their objects, which sleep meanwhile. Their tints are lost.
class VegetationInstancingTester : public Component {
    COMPONENT(VegetationInstancingTester, Component)

private:
    using Trees = std::vector<Ref<SceneObject>>;

    // Restore and InstanceTrees work as a pair over _blocks and _hidden: what one enters there,
    // the other takes back.
    void WhenStarted() {
        TesterPanel& panel = TesterPanel::Add(GetObject());
        panel.AddButton("Instance Spawned Trees", this, &VegetationInstancingTester::InstanceTrees);
        panel.AddButton("Restore", this, &VegetationInstancingTester::Restore);
        panel.Say([this] { return Format("Trees hidden: {0}, left: {1}", _hidden.size(), SkippedObjects); });
    }
    // Leaving the page undoes the swap, or the copies would stay with the drawer and the trees
    // would stay hidden.
    void WhenDestroyed() { Restore(); }

    // Judged by what was handed to the drawer. If every shape was skipped this stays false, and
    // the button may be tried again.
    bool IsInstanced() const { return !_blocks.empty(); }

    // Those of one shape together.
    static std::map<std::shared_ptr<Mesh>, Trees> FindTrees() {
        // The key is the mesh's pointer, so trees fall into one group only if they share the very
        // same mesh.
        std::map<std::shared_ptr<Mesh>, Trees> trees;
        for (const Ref<LodGroup>& group : Scenes::FindAll<LodGroup>()) {
            // An object counts as a tree when its name reads as a TreeKind; other objects with a
            // LodGroup are left alone. The MeshRenderer is expected on the same object as the
            // group.
            if (FromText<world::TreeKind>(group->GetObject().GetName())) {
                trees[group->GetComponent<MeshRenderer>()->mesh].emplace_back(&group->GetObject());
            }
        }
        return trees;
    }

    // Goes shape by shape: gets a prototype, hands it the places of all trees of that shape, and
    // puts the trees to sleep.
    void InstanceTrees() {
        // Null stands for two cases, trees already swapped and no drawer at hand. In both the
        // press changes nothing, not even the count.
        const Ref<InstanceDrawer> drawer = IsInstanced() ? nullptr : InstanceDrawer::GetInstance();
        if (!drawer) {
            return;
        }
        SkippedObjects = 0;
        for (const auto& [shape, trees] : FindTrees()) {
            // The first tree seen of a shape stays its sample through later rounds, so the drawer
            // is asked with the same object again. If that tree is gone, the front one takes over;
            // a group has at least one.
            Ref<SceneObject>& sample = _templates[shape];
            sample = sample ? sample : trees.front();
            const std::shared_ptr<InstancePrototype> prototype = drawer->GetPrefabPrototype(sample);
            // Trees of such a shape stay visible and are only counted: a shape with 40 trees adds
            // 40.
            if (!prototype || !prototype->IsValid()) {
                SkippedObjects += static_cast<int>(trees.size());
                continue;
            }
            std::vector<Matrix4x4> places;
            for (const Ref<SceneObject>& tree : trees) {
                places.push_back(tree->GetLocalToWorld());
                tree->SetActive(false);
                _hidden.push_back(tree);
            }
            // Entered under this component, which is the key that Restore removes by.
            prototype->Add(this, std::move(places));
            // Only prototypes that were given places are noted, so each Remove has its Add.
            _blocks.push_back(prototype);
        }
    }

    // May run twice, by the button and again at the end: the lists are empty by then and nothing
    // happens. The samples are kept for the next round.
    void Restore() {
        for (const std::shared_ptr<InstancePrototype>& prototype : _blocks) {
            prototype->Remove(this);
        }
        _blocks.clear();
        for (const Ref<SceneObject>& tree : _hidden) {
            if (tree) { // its tile may have gone
                tree->SetActive(true);
            }
        }
        _hidden.clear();
    }

    // Set back to 0 by the next round and not by Restore, so the panel still shows it after the
    // trees are back.
    int SkippedObjects = 0; // that nothing could be drawn of
    std::vector<std::shared_ptr<InstancePrototype>> _blocks;
    Trees _hidden;
    std::map<std::shared_ptr<Mesh>, Ref<SceneObject>> _templates;
};

// Switches parts of the surroundings off and on, to see what each costs: F2 shows that.
class PerformanceTesting : public Component {
    COMPONENT(PerformanceTesting, Component)

private:
    enum class ObjectType {
        Trees,
        Buildings,
        Props
    };

    void WhenStarted() {
        TesterPanel& panel = TesterPanel::Add(GetObject());
        panel.AddButton("Trees", this, [this] { ToggleObjects(ObjectType::Trees); });
        panel.AddButton("Buildings", this, [this] { ToggleObjects(ObjectType::Buildings); });
        panel.AddButton("Props", this, [this] { ToggleObjects(ObjectType::Props); });
        panel.AddButton("Shadows", this, &PerformanceTesting::ToggleShadows);
        panel.Say([] {
            const RenderCounters& counters = Renderer::GetCounters();
            return Format("{0} draws, {1} triangles", counters.draws, counters.triangles);
        });
    }

    // Goes by the object's name, trees first and then houses. Whatever reads as neither counts as
    // a prop.
    static ObjectType GetType(const SceneObject& object) {
        return FromText<world::TreeKind>(object.GetName())    ? ObjectType::Trees
               : FromText<world::HouseKind>(object.GetName()) ? ObjectType::Buildings
                                                              : ObjectType::Props;
    }

    void ToggleObjects(ObjectType type) {
        // A type that wasn't pressed yet gets an entry of false here, so its first press switches
        // it off.
        bool& isOff = _isOff[type];
        isOff = !isOff;
        // The search has to reach objects that are switched off too, or a second press couldn't
        // bring them back. It covers only what exists at the press.
        for (const Ref<LodGroup>& group : Scenes::FindAll<LodGroup>(true)) {
            if (GetType(group->GetObject()) == type) {
                group->GetObject().SetActive(!isOff);
            }
        }
    }

    // Trades the two values: with a distance of 150 the first press sets 0 and keeps 150 here, and
    // the second puts it back.
    void ToggleShadows() { std::swap(SceneLighting::Get().shadowDistance, _otherShadowDistance); }

    std::map<ObjectType, bool> _isOff; // made at run time, as the other
    float _otherShadowDistance = 0.0f;
};

// Puts a mark onto the first picture that it finds in a text, looking from both ends at once.
class SpritePositionFinder : public Component {
    COMPONENT(SpritePositionFinder, Component)

private:
    // Builds the text with its picture, has it laid out, and then searches the placed characters.
    // The mark is a child of the text and stays empty until a picture is found.
    void WhenStarted() {
        SceneObject& column = TesterPanel::Add(GetObject()).GetColumn();
        Label& tmpText = ui::AddText(column, "Paid <sprite name=Cash> 500", ui::TextKind::Title);
        Label& text = ui::AddText(tmpText.GetObject(), "", ui::TextKind::Small, ui::colors::berry);
        // The text was added just now, so its characters have no places until the layout is
        // rebuilt.
        Canvas::RebuildLayout(GetObject());
        const std::vector<PlacedCharacter>& characters = tmpText.GetLayout().characters;
        const auto count = characters.size();
        // Each step looks at one character from the front and one from the back. Of 10 characters
        // with the picture at 5, step 4 looks at 4 and 5 and finds it. The mark shows that step,
        // 4, and not the character's own index. An empty text skips the loop, so count - 1 is
        // never worked out for it.
        for (std::size_t i = 0; i < count; ++i) {
            for (const PlacedCharacter& character : {characters[i], characters[count - 1 - i]}) {
                // Characters that aren't pictures have a negative number here.
                if (character.picture >= 0) {
                    return Mark(tmpText, text, character, static_cast<int>(i));
                }
            }
        }
        Log::Info("No sprites found in the text.");
    }

    static void Mark(const Label& tmpText, Label& text, const PlacedCharacter& character, int index) {
        const Rect box = tmpText.GetTextRect();
        // A character's y counts down from the top of the text's box, while the box counts
        // upwards, hence the subtraction. With a top of 40 and a max.y of 30 the corner lies at
        // 10, the lower left of the picture.
        const Vector2 corner{box.min.x + character.min.x, box.max.y - character.max.y};
        text.SetText(std::to_string(index));
        // The corner is in the text's own space and has to be turned into a place in the world
        // before the mark is moved there.
        text.GetObject().SetPosition(tmpText.GetObject().TransformPoint({corner.x, corner.y, 0}));
    }
};

class TruckCategoryMenuTester : public Component {
    COMPONENT(TruckCategoryMenuTester, Component)

private:
    void WhenStarted() {
        OpenMenuScreen(ui::screens::showroom, menus::ShowRoomScreenParameters{.truckType = garage::BusType::Comfort});
    }
};

class TruckSelectionTester : public Component {
    COMPONENT(TruckSelectionTester, Component)

private:
    // The bus is given first, and the name that comes back tells the garage which one to open at.
    void WhenStarted() { OpenMenuScreen(ui::screens::garage, GiveBus()); }
};

// The seats of a model, some of them taken.
class TicketSystemUITester : public Component {
    COMPONENT(TicketSystemUITester, Component)

private:
    // The names follow the order of GetModels, so the dropdown's value is the index that Test
    // expects. The seat map must exist before Test runs; the call at the end fills it for the
    // first model, before any choice was made.
    void WhenStarted() {
        std::vector<std::string> names;
        for (const Ref<garage::VehicleSO>& model : GetModels()) {
            names.push_back(model->vehicleName);
        }
        SceneObject& column = TesterPanel::Add(GetObject()).GetColumn();
        ui::AddDropdown(column, names).OnChanged.Add(this, &TicketSystemUITester::Test);
        _passengerDetailsController = &vehicle::AddSeatMap(column, 412.0f);
        Test(0);
    }

    static const std::vector<Ref<garage::VehicleSO>>& GetModels() {
        return garage::GarageInfo::Get().truckInfo->vehicleSOs;
    }

    // SetData goes first, as the number of seats read after it is that of the model just set.
    void Test(int model) {
        _passengerDetailsController->SetData(
            world::GetBusModel(GetModels().at(static_cast<std::size_t>(model))->design));
        const int seats = _passengerDetailsController->GetTotalSeats();
        // The last share is what the other two leave, so the three add up to the total in spite of
        // rounding: 41 seats give 20, 10 and 11.
        _passengerDetailsController->UpdateSeatStatus(seats / 2, seats / 4, seats - seats / 2 - seats / 4);
    }

    Ref<vehicle::PassengerDetailsController> _passengerDetailsController; // made at run time
};

COMPONENT_CODE(VegetationInstancingTester)
COMPONENT_CODE(PerformanceTesting)
COMPONENT_CODE(TicketSystemUITester)
COMPONENT_CODE(SpritePositionFinder)
COMPONENT_CODE(TruckCategoryMenuTester)
COMPONENT_CODE(TruckSelectionTester)

const TestPages pages = {
    {"vegetation", TestBase::Tiles, "all trees as copies without objects", &AddTester<VegetationInstancingTester>},
    {"scenery", TestBase::Tiles, "trees, buildings, props and shadows, off and on", &AddTester<PerformanceTesting>},
    {"seat map", TestBase::Menu, "the seats of each model", &AddTester<TicketSystemUITester>},
    {"text pictures", TestBase::Menu, "finds a picture inside a text", &AddTester<SpritePositionFinder>},
    {"bus classes", TestBase::Menu, "the showroom, open at one class", &AddTester<TruckCategoryMenuTester>},
    {"bus selection", TestBase::Menu, "a new bus in the garage", &AddTester<TruckSelectionTester>},
};

} // namespace

} // namespace devtools
