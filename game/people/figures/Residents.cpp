/*
 * Assembles a person below a parent: the figure, its driver, things to hold and, if there are
 * pastimes, the player that goes through them at random.
 */
#include "game/people/figures/Residents.h"

#include "game/people/figures/FigureDriver.h"
#include "game/people/figures/HeldThings.h"
#include "game/people/figures/RandomAnimationPlayer.h"

namespace people {

engine::SceneObject& AddResident(engine::SceneObject& parent, Resident resident) {
    engine::SceneObject& person = parent.AddChild(std::string(engine::ToText(resident.figure)));
    person.SetLocalPose(resident.place, engine::Quaternion::Euler(0, resident.turn, 0));
    Figures::Add(person, resident.figure, resident.look);
    person.AddComponent<FigureDriver>();
    HeldThings::Give(person, resident.figure, resident.pastimes);
    if (resident.hasBasket) {
        HeldThings::AddBasket(person);
    }
    if (!resident.pastimes.empty()) {
        // The list is moved away here, so HeldThings::Give has to get it before.
        person.AddComponent<RandomAnimationPlayer>().clipList = std::move(resident.pastimes);
    }
    return person;
}

} // namespace people
