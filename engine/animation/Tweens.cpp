// The list of all running tweens.

#include "engine/animation/Tween.h"
#include "engine/core/Guarded.h"
#include "engine/core/TakeWhere.h"

#include <algorithm>
#include <stdexcept>

namespace engine {

namespace {

// Owns the tweens. Places are emptied and not erased outside Update's last step, because loops go
// over the list by index while callbacks run.
std::vector<std::unique_ptr<Tween>> allTweens; // in the order of their making; null where one joined a sequence
// Tells Clear that Update is in the middle of the list.
bool isUpdating = false;

} // namespace

Tween& Tweens::Add(std::unique_ptr<Tween> tween) {
    allTweens.push_back(std::move(tween));
    // The reference outlives any growth of the list, since only the pointers move.
    return *allTweens.back();
}

std::unique_ptr<Tween> Tweens::Release(Tween& tween) {
    // From the back, where a tween just made is found at once. One that already joined a sequence
    // has left an empty place and isn't found.
    const auto place = std::find_if(allTweens.rbegin(), allTweens.rend(),
                                    [&tween](const std::unique_ptr<Tween>& other) { return other.get() == &tween; });
    if (place == allTweens.rend()) {
        throw std::invalid_argument("a tween can stand in one sequence only");
    }
    return std::move(*place);
}

void Tweens::Update(float scaledDelta, float unscaledDelta) {
    isUpdating = true;
    const std::size_t count = allTweens.size(); // those made meanwhile begin with the next update
    // By index, because callbacks may add tweens and so move the list's storage.
    for (std::size_t i = 0; i < count; ++i) {
        Tween* const tween = allTweens[i].get();
        if (!tween) {
            continue;
        }
        bool stays = false;
        Guarded("a tween that ends early", [&] { stays = tween->Update(scaledDelta, unscaledDelta); });
        // Stays false if the tween throws, which ends it. An empty place means that a callback has
        // put the tween into a sequence, which now owns it and must find it alive.
        if (!stays && allTweens[i]) {
            tween->Kill();
        }
    }
    isUpdating = false;
    // Only now, when no callback of theirs is running any more, do killed tweens leave the list.
    TakeWhere(allTweens, [](const std::unique_ptr<Tween>& tween) { return !tween || tween->_isKilled; });
}

bool Tweens::IsAnyOn(const Object& target) {
    // Paused tweens count as well. One inside a sequence doesn't; there the sequence's owner
    // decides.
    return std::ranges::any_of(allTweens, [&target](const std::unique_ptr<Tween>& tween) {
        return tween && !tween->_isKilled && tween->_target.GetId() == target.GetId();
    });
}

int Tweens::KillOf(const Object& target, bool complete) {
    const ObjectId id = target.GetId(); // completing may destroy the target, and make new tweens
    int killed = 0;
    // The size is read anew each time, so tweens that completing makes on the same target are
    // killed too. Protected ones aren't spared here.
    for (std::size_t i = 0; i < allTweens.size(); ++i) {
        Tween* const tween = allTweens[i].get();
        if (!tween || tween->_isKilled || tween->_target.GetId() != id) {
            continue;
        }
        if (complete) {
            tween->Complete();
        }
        // Complete leaves kept tweens alive, so they need this.
        tween->Kill();
        ++killed;
    }
    return killed;
}

void Tweens::KillAll() {
    for (const std::unique_ptr<Tween>& tween : allTweens) {
        if (tween && !tween->_isProtected) {
            tween->Kill();
        }
    }
}

int Tweens::GetCount() {
    // Killed tweens stay in the list until the next update and must be left out. A sequence counts
    // as one.
    return static_cast<int>(
        std::ranges::count_if(allTweens, [](const auto& tween) { return tween && !tween->_isKilled; }));
}

void Tweens::Clear() {
    // Protected tweens go too, unlike in KillAll.
    for (const std::unique_ptr<Tween>& tween : allTweens) {
        if (tween) {
            tween->Kill();
        }
    }
    if (!isUpdating) {
        // During an update the marks are enough, as Update removes the killed ones itself.
        // Otherwise the list is emptied first and the tweens are destroyed afterwards, so whatever
        // their destruction sets off finds a list in order.
        const auto gone = std::exchange(allTweens, {}); // what they hold may make or end others
    }
}

} // namespace engine
