#include "game/people/places/Obstacle.h"

#include "engine/navigation/OnFoot.h"

namespace people {

COMPONENT_CODE(Obstacle)

void Obstacle::WhenCreated() { engine::OnFoot::Add(GetObject(), *this); }

void Obstacle::WhenDestroyed() { engine::OnFoot::Remove(GetObject()); }

void AddPosts(engine::SceneObject& platform, std::span<const float> places) {
    for (const float along : places) {
        engine::SceneObject& post = platform.AddChild("Post");
        post.SetLocalPosition({0, 0, along});
        post.AddComponent<Obstacle>();
    }
}

} // namespace people
