#pragma once
// GameTester: begins one ride after the other and notes whether its bus stands on its wheels. It ends when all are
// done, or when another scene than that of rides comes.
//
//   GameTester::Begin(asset);     // cases that were tested already are skipped

#include "engine/assets/DataAsset.h"
#include "engine/scene/Component.h"
#include "game/world/ids/WorldIds.h"

#include <string>
#include <vector>

namespace devtools {

struct GameTesterData {
    world::TerrainID source = world::TerrainID::None;
    world::TerrainID destination = world::TerrainID::None;
    bool isTested = false;
    bool isPassed = false;
    std::string message;
    RECORD(GameTesterData, source, destination, isTested, isPassed, message)
};

class GameTesterDataSO : public engine::DataAsset {
    DATA_ASSET(GameTesterDataSO, DataAsset)

public:
    std::vector<GameTesterData> gameTesterDatas;
    FIELDS(gameTesterDatas)
};

class GameTester : public engine::Component {
    COMPONENT(GameTester, Component)

public:
    static engine::Ref<GameTester> instance;

    static GameTester& Begin(engine::Ref<GameTesterDataSO> cases); // instead of one that runs

    engine::Ref<GameTesterDataSO> gameTesterDataSO;
    FIELDS(gameTesterDataSO)

    bool IsDone() const { return !_run; }

private:
    void WhenStarted();
    engine::Routine Run();

    engine::RoutineRef _run;
};

} // namespace devtools
