#pragma once
// Trip: the whole way of one person as steps that are planned ahead: where and when each foot stands.
//
// A foot that stands doesn't move, and everything else follows from the feet: so nothing slides, whatever the way. All
// places are in one space, as that of a bus.

#include "engine/core/Fields.h"
#include "game/people/figures/Motions.h"

#include <optional>
#include <vector>

namespace people {

// Where the middle of the body and the next foot want to be.
struct Mark {
    engine::Vector3 place; // on the ground, between the feet
    float yaw = 0;         // degrees
    float seconds = 0.50f; // until the foot lands

    RECORD(Mark, place, yaw, seconds)
};

inline constexpr float stepTurn = 48.0f; // degrees at most, with one step

// On the spot, with small steps, until he looks there. Yaws go on counting, so that nobody turns the long way round.
std::vector<Mark> TurnRound(engine::Vector3 place, float facing, float yaw);

// To there, in steps of the same length.
void WalkStraight(std::vector<Mark>& marks, engine::Vector3 from, engine::Vector3 to, float yaw);

class Trip {
public:
    Trip(const Body& body, engine::Vector3 place, float yaw, float now);

    // Begins at this time, or when the steps before are done. The feet take the marks in turn, the first one with this
    // side, and come to rest side by side at the last one.
    void Walk(std::vector<Mark> marks, float start, int firstSide);
    // From now on sitting down leads into this berth, and standing up out of it. It looks along +z.
    void UseBerth(engine::Vector3 berth) { _berth = berth; }
    void SitDown(float start);
    void StandUp(float start);

    float GetEnd() const { return _end; }       // of all that is planned
    engine::Vector3 GetPlace(float time) const; // on the ground
    float GetYaw(float time) const;
    bool HasBerth() const { return _berth.has_value(); }
    // 0 standing, 1 sitting or lying.
    float GetSitShare(float time) const;
    bool IsSitting(float time) const { return GetSitShare(time) > 0; }
    // In the space that GetPlace() and GetYaw() make. While standing, the person does what `motion` says.
    void Pose(Poser& poser, float time, Motion motion, float motionTime) const;

    static constexpr float sitSeconds = 1.25f;

private:
    struct Step {
        engine::Vector3 place; // of the ankle, if it stood on flat ground
        float yaw;
        float lift; // the time at which the foot leaves for here
        float land;
    };
    struct Key { // the middle of the body
        float time;
        engine::Vector3 place;
        float yaw;
        bool isRest;
    };
    struct Foot {
        engine::Vector3 ankle;
        float pitch;
        float yaw;
        float airborne; // 0 on the ground, 1 in the middle of a step
    };
    struct Sitting {
        float start;
        bool isDown;
    };

    engine::Vector3 PutBeside(engine::Vector3 place, float yaw, int side) const;
    float GetFootSize() const { return _ankle / 0.085f; } // of a grown man's
    float GetEffort(const Step& from, const Step& to) const;
    float GetLeavingPitch(int side, std::size_t step) const; // with which the toes leave this place
    float GetLandingPitch(int side, std::size_t step) const;
    engine::Vector3 RollOver(const Step& step, float pitch, bool isOverBall) const;
    Foot GetFoot(int side, float time) const;
    Foot GetStandingFoot(int side, std::size_t index, float time) const;
    Foot GetSwingingFoot(int side, std::size_t index, float time) const;
    float GetReach(float time) const; // as high as the hips can be
    float GetHipHeight(float time) const;
    float GetRestShare(float time) const;
    void PoseGettingIntoBerth(Poser& poser, float time, float motionTime) const;
    const Key& FindKey(float time, float& share, const Key*& next) const;

    const Body* _body;
    std::vector<Step> _steps[2];
    std::vector<Key> _keys;
    std::vector<Sitting> _sittings;
    std::optional<engine::Vector3> _berth;
    float _end;
    float _ankle, _leg, _width;
};

} // namespace people
