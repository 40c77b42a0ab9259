#pragma once
// Who listens to which event channel, all in one table: see the source file.

namespace engine {
class SceneObject;
}

class ChannelListeners {
public:
    // At start-up: from then on every scene and every template is connected when it has been built.
    static void ConnectWhatIsBuilt();
    // For what is made in another way, with all below it.
    static void Connect(engine::SceneObject& root);
};
