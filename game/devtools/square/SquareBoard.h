#pragma once
// SquareBoard: counts over the square who does what, and how many decisions a frame takes. Writes the same to the log.

#include "engine/ui/Label.h"

#include <vector>

namespace devtools {

class SquareBoard : public engine::Component {
    COMPONENT(SquareBoard, Component)

public:
    static constexpr double interval = 1.0; // seconds

    struct Row {
        std::string actionId;
        engine::Ref<engine::Label> count;

        RECORD(Row, actionId, count)
    };

    std::vector<Row> rows;
    engine::Ref<engine::Label> decisions;

    FIELDS(rows, decisions)

private:
    void EachLateFrame();
    void Report();

    double _reportTime = interval;
    int _decisionCount = 0; // since the last report
    int _mostInFrame = 0;
};

} // namespace devtools
