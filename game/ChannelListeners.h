#pragma once
// Who listens to which event channel, all in one table: see the source file.

class ChannelListeners {
public:
    // At start-up: from then on every scene and every template is connected when it has been built.
    static void ConnectWhatIsBuilt();
};
