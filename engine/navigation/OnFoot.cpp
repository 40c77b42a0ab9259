#include "engine/navigation/OnFoot.h"

#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "engine/scene/SceneObject.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

struct Member {
    OnFoot::Person person;
    bool wasThere = false; // when they were last looked at
};

std::vector<Member>& GetMembers() {
    static auto& members = *new std::vector<Member>; // never destroyed: people may outlive it at the end
    return members;
}

// Those who were there when somebody asked in this frame.
std::vector<OnFoot::Person>& GetPresent() {
    static auto& present = *new std::vector<OnFoot::Person>;
    return present;
}

void Look(Member& member, float seconds) {
    constexpr float fastest = 8.0f; // m/s; who seems to be faster was put there
    const bool isThere = member.person.who->IsActive();
    if (isThere) {
        const Vector3 place = member.person.who->GetPosition();
        const Vector3 way = place - std::exchange(member.person.place, place);
        const bool hasWalked = member.wasThere && seconds > 0 && way.Length() < fastest * seconds;
        member.person.velocity = hasWalked ? way / seconds : Vector3{};
    }
    member.wasThere = isThere;
}

} // namespace

void OnFoot::Add(const SceneObject& who, const Component& mover) {
    Remove(who);
    GetMembers().push_back({{.who = &who, .mover = &mover}});
}

void OnFoot::Remove(const SceneObject& who) {
    std::erase_if(GetMembers(), [&who](const Member& member) { return member.person.who == &who; });
    std::erase_if(GetPresent(), [&who](const Person& person) { return person.who == &who; });
}

const std::vector<OnFoot::Person>& OnFoot::GetAll() {
    std::vector<Person>& present = GetPresent();
    static std::int64_t frame = -1;
    static double lastLook = 0.0;
    if (std::exchange(frame, Time::GetFrameCount()) == Time::GetFrameCount()) {
        return present;
    }
    const auto seconds = static_cast<float>(Time::GetNow() - std::exchange(lastLook, Time::GetNow()));
    present.clear();
    for (Member& member : GetMembers()) {
        Look(member, seconds);
        if (member.wasThere) {
            present.push_back(member.person);
        }
    }
    return present;
}

bool OnFoot::IsFree(Vector3 place, float room) {
    return std::ranges::none_of(GetMembers(), [=](const Member& member) {
        const SceneObject& who = *member.person.who;
        return who.IsActive() && AreOnSameGround(who.GetPosition().y, place.y) &&
               Flat(who.GetPosition() - place).SquareLength() < room * room;
    });
}

bool AreOnSameGround(float height, float otherHeight) {
    constexpr float step = 0.6f; // metres
    return std::fabs(height - otherHeight) < step;
}

} // namespace engine
