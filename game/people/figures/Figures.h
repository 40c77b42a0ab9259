#pragma once
// Figures: the people of the game as they are drawn. Passengers, bystanders and pedestrians are all made here:
//
//   GPUAnimator& animator = Figures::Add(object, Figure::Lady, look);
//   animator.SetFloat(animations::locomotion, 1);
//
// Whoever moves the object calls UpdateAnimation on its GPUAnimatorInstance each frame, or puts it below a
// GPUACrowdDriver. Feet stand still on the ground when it moves as fast as GetInfo says.
//
// Shapes, faces and clips are made in the background, within about a second of the first use. Until then nobody is
// seen, so scenes that show people from their first picture on wait for them with Finish.

#include "engine/core/Enum.h"
#include "game/people/crowd/GPUAnimator.h"

namespace ui {
struct Sitter;
}

namespace people {

GAME_ENUM(Figure, int, Clerk, Uncle, Student, OldGentleman, Sikh, Lady, Teacher, CollegeGirl, Grandmother, SchoolBoy,
          SchoolGirl, KurtaMan, Conductor, Youth, Policeman, Driver, WomanDriver)

inline constexpr int figureCount = engine::memberCount<Figure>;

GAME_ENUM(AgeGroup, int, Child, Adult, Old)

struct FigureInfo {
    AgeGroup age = AgeGroup::Adult;
    bool isWoman = false;
    bool isAtWork = false;   // in uniform: never among passengers and passers-by
    bool fitsOnSeats = true; // carries nothing that would go through the back of a seat
    float height = 0.0f;     // metres
    float walkSpeed = 0.0f;  // metres a second, for an object of scale 1
    float runSpeed = 0.0f;
};

// What the animator of a figure understands.
namespace animations {
inline constexpr int locomotion = StringToHash("Locomotion"); // number: 0 stands, 1 walks, 2 runs
// Switches; all of them need `custom` to be on as well.
inline constexpr int custom = StringToHash("CustomAction");
inline constexpr int sit = StringToHash("Sit");
inline constexpr int sleep = StringToHash("Sleep"); // in a seat
inline constexpr int lie = StringToHash("Lie");     // in a berth
// In a seat, one at a time in place of `sit`.
inline constexpr int sitTalkLeft = StringToHash("SitTalkLeft");
inline constexpr int sitTalkRight = StringToHash("SitTalkRight");
inline constexpr int lookOutLeft = StringToHash("LookOutLeft");
inline constexpr int lookOutRight = StringToHash("LookOutRight");
inline constexpr int drive = StringToHash("Drive");
inline constexpr int talk = StringToHash("Talk");
inline constexpr int talkOnMobile = StringToHash("TalkOnMobile");
inline constexpr int readPhone = StringToHash("ReadPhone");
inline constexpr int waveHand = StringToHash("WaveHand");
inline constexpr int eating = StringToHash("Eating");
inline constexpr int bathe = StringToHash("Bathe"); // in water to the hips
inline constexpr int wash = StringToHash("Wash");   // clothes
inline constexpr int pick = StringToHash("Pick");   // leaves, or whatever lies as high as his hips
inline constexpr int smoke = StringToHash("Smoke");
inline constexpr int sitLow = StringToHash("SitLow");
// Triggers.
inline constexpr int greet = StringToHash("Greet");
// The layer that keeps the right arm still, for whoever carries something.
inline constexpr const char* carryingLayer = "RightHandNoMove";
} // namespace animations

class Figures {
public:
    // Sets of clothes; other numbers are taken round.
    static constexpr int looksEach = 10;

    static const FigureInfo& GetInfo(Figure figure);

    // Works on templates, too.
    static GPUAnimator& Add(engine::SceneObject& object, Figure figure, int look = 0);
    // Into a set that the last ones of his kind don't wear.
    static void ChangeClothes(engine::SceneObject& object, Figure figure);

    // The player's own driver looks like this portrait from now on. Returns whether he is a Driver or a WomanDriver.
    static Figure PortrayDriver(const ui::Sitter& portrait);

    // Whoever comes nearer to the camera than this dissolves, so that it sees past him; 0 lets everybody be.
    static void SetSeenThrough(float metres);

    static void BuildInBackground();
    static bool AreReady();
    // Returns when all are.
    static void Finish();

    static engine::Ref<GPUAnimationData> GetAnimationData(Figure figure);
    static engine::Ref<GPUAnimatorController> GetController();
};

} // namespace people
