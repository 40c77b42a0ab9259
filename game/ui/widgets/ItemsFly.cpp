/*
 * Plays icons that scatter and then fly to a counter. PlayFlyAnimation looks up the target and
 * starts Play, which copies the sample flight and the counter. Init creates and scatters the
 * icons, and FlyToLocation sends them off and reports landings through callbacks. These make the
 * copied counter throb and raise the manager's events. The copies belong to the routine, so plays
 * that overlap don't share icons.
 */
#include "game/ui/widgets/ItemsFly.h"

#include "engine/core/Random.h"
#include "engine/ui/Layout.h"
#include "engine/ui/UiTweens.h"
#include "game/foundation/helpers/Placing.h"
#include "game/foundation/logging/GameDebug.h"

#include <algorithm>

using namespace engine;

namespace ui {

COMPONENT_CODE(ItemsFlyingAnimation)
COMPONENT_CODE(ItemsFlyManager)

namespace {

// Seconds.
constexpr float scatterTime = 1.5f;
constexpr float shortestFlight = 0.5f;
constexpr float longestFlight = 1.5f;
// Longer than longestFlight, so the last icon has a quarter of a second to spare before the flight
// is completed and destroyed.
constexpr float timeToLand = 1.75f;
constexpr float throbTime = 0.5f;

// Destroys its object however the routine that holds it ends: a flight is over when its screen is closed.
struct Passing {
    Ref<SceneObject> object;

    explicit Passing(SceneObject& o) : object(&o) {}
    // A second owner would destroy the same object again, so it can't be copied.
    Passing(const Passing&) = delete;
    Passing& operator=(const Passing&) = delete;
    ~Passing() {
        if (object) {
            object->Destroy();
        }
    }
};

} // namespace

// --- ItemsFlyingAnimation ---

RectTransform& ItemsFlyingAnimation::AddIcon(Vector2 position) {
    SceneObject& icon = Instantiate(itemIcon->GetObject(), &container->GetObject());
    icon.SetActive(true);
    RectTransform& rect = *icon.GetComponent<RectTransform>();
    rect.SetAnchoredPosition(position);
    itemRects.emplace_back(&rect);
    return rect;
}

void ItemsFlyingAnimation::Init(Ref<Sprite> sprite, int count, Vector2 spawnPoint, Color color, Vector2 targetSize) {
    // The sample gets its sprite, colour and size before it is copied, so the icons take them
    // over. It is hidden itself, which is why AddIcon switches each copy on.
    itemIcon->SetSprite(sprite);
    itemIcon->SetColor(color);
    itemIcon->GetComponent<RectTransform>()->SetSize(targetSize);
    itemIcon->GetObject().SetActive(false);
    AddIcon(spawnPoint);
    for (int i = 0; i < count; ++i) {
        RectTransform& icon = AddIcon(spawnPoint);
        const Vector2 place = foundation::GetRandomPointInVector(spred->GetSize(), spawnPoint, 1.0f);
        // This can take up to 2 seconds, longer than scatterTime, so some icons may still be
        // moving when the flight begins.
        AnchoredMoveTo(icon, place, Random::Shared().Range(0.0f, 2.0f));
    }
}

Routine ItemsFlyingAnimation::FlyToLocation(Ref<SceneObject> target, Vector3 targetPosition, Callback whenLanded,
                                            Callback whenFirstLanded, Callback whenCompleted) {
    co_await Seconds(scatterTime);
    GetObject().SetParent(target->GetParent());
    GetObject().SetSiblingIndex(target->GetSiblingIndex());
    // Shared by the callbacks of all icons, so that only the one that lands first calls
    // whenFirstLanded. With a count of 10 there are 11 icons, one such call and 10 of whenLanded.
    const auto hasLanded = std::make_shared<bool>(false);
    for (std::size_t i = 0; i < itemRects.size(); ++i) {
        SceneObject& icon = itemRects[i]->GetObject();
        // The icon that stayed at the point takes the longest time, so it doesn't arrive ahead of
        // the others.
        const float seconds = i == 0 ? longestFlight : Random::Shared().Range(shortestFlight, longestFlight);
        Tweens::KillOf(*itemRects[i]); // it may still scatter
        ScaleTo(icon, Vector3::One() * 0.5f, seconds);
        MoveTo(icon, {targetPosition.x, targetPosition.y, 0.0f}, seconds).OnCompleted.Add([=] {
            if (!std::exchange(*hasLanded, true)) {
                whenFirstLanded();
            }
            if (i > 0) {
                whenLanded();
            }
        });
    }
    co_await Seconds(timeToLand);
    whenCompleted();
    GetObject().Destroy();
}

Routine ItemsFlyingAnimation::DisapearAnimation() {
    co_await Seconds(scatterTime);
    // The icon at 0 is the one that stayed; it isn't shrunk and goes with the object.
    for (std::size_t i = 1; i < itemRects.size(); ++i) {
        ScaleTo(itemRects[i]->GetObject(), {}, Random::Shared().Range(shortestFlight, longestFlight));
    }
    // As long as the slowest shrinking can take, so none is cut off.
    co_await Seconds(longestFlight);
    GetObject().Destroy();
}

// --- ItemsFlyManager ---

void ItemsFlyManager::PlayFlyAnimation(ItemFlyIconType itemFlyIconType, Vector2 spawnPoint, Color color, int count) {
    // The first entry of a kind counts. Without one no flight starts and OnComplete isn't raised,
    // so whoever waits for it must listen to OnError too.
    const auto found = std::ranges::find(_itemsFlyTargets, itemFlyIconType, &ItemFlyTarget::itemFlyIconType);
    if (found == _itemsFlyTargets.end()) {
        const std::string message = "Not found target in the array!";
        foundation::GameDebug::LogError(message);
        OnError.Raise(message);
        return;
    }
    StartRoutine(Play(itemFlyIconType, found->targetImage, spawnPoint, color, count));
}

// The target is passed by value because the routine outlives the call that started it; a reference
// into _itemsFlyTargets could become invalid when that list changes.
Routine ItemsFlyManager::Play(ItemFlyIconType itemFlyIconType, Ref<Image> target, Vector2 spawnPoint, Color color,
                              int count) {
    const SceneObject& sample = _itemsFlyingAnimation->GetObject();
    const Passing flight(Instantiate(sample, sample.GetParent()));
    // The flight later becomes a sibling of the counter, where a layout would otherwise make room
    // for it.
    flight.object->GetOrAddComponent<LayoutElement>().isIgnored = true;
    flight.object->SetActive(true);
    ItemsFlyingAnimation& flying = *flight.object->GetComponent<ItemsFlyingAnimation>();
    flying.itemIcon->keepsAspect = true;
    flying.Init(target->GetSprite(), count, spawnPoint, color, target->GetRect().GetSize());

    const Passing throbbing(CopyTarget(*target));
    const Ref<SceneObject> copy = throbbing.object;
    const Ref<ItemsFlyManager> self(this);
    // The counter's position is read here, before the scatter, so icons fly to where it was then,
    // even if it moves meanwhile.
    co_await flying.FlyToLocation(
        &target->GetObject(), target->GetObject().GetPosition(), [=] { self->PopOnce(*copy, throbTime); },
        [=] { self->ItemFlyReached(itemFlyIconType); }, [=] { self->ItemFlyComplete(itemFlyIconType, *copy); });
}

// It lies over the real one, and throbs in its place.
SceneObject& ItemsFlyManager::CopyTarget(const Image& target) {
    SceneObject& copy = Instantiate(target.GetObject(), target.GetObject().GetParent());
    copy.GetOrAddComponent<LayoutElement>().isIgnored = true;
    copy.SetParent(GetObject().GetParent());
    // Set after the change of parent, so that the copy ends up at the counter's place whatever its
    // new parent is.
    copy.SetPosition(target.GetObject().GetPosition());
    copy.SetLocalScale(Vector3::One());
    return copy;
}

// Grows for half of the time and shrinks for a third: with 0.5 seconds that is 0.25 up to 1.3 and
// about 0.17 back to 1.
void ItemsFlyManager::PopOnce(SceneObject& object, float seconds) {
    constexpr float growth = 1.3f;
    object.SetLocalScale(Vector3::One());
    ScaleTo(object, Vector3::One() * growth, seconds / 2).OnCompleted.Add(&object, [&object, seconds] {
        ScaleTo(object, object.GetLocalScale() * (1.0f / growth), seconds / 3);
    });
}

void ItemsFlyManager::ItemFlyComplete(ItemFlyIconType itemFlyIconType, SceneObject& clone) {
    // Listeners are told while the copy still lies over the real counter.
    OnComplete.Raise(itemFlyIconType);
    clone.Destroy();
}

} // namespace ui
