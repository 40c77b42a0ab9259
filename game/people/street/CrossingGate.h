#pragma once
// CrossingGate: lets somebody on foot wait at the kerb while vehicles drive. Who has begun to cross goes on, whatever
// the signal says then.

#include "engine/maths/Vector.h"

#include <vector>

namespace people {

class CrossingGate {
public:
    // Whether he has to stand still on his way. `index` is that of the waypoint that he goes to.
    bool MustWait(const std::vector<int>& path, int index, engine::Vector3 position);

private:
    bool HasLeftCrossing(const std::vector<int>& path, int index) const;

    // The crossing that he is on; 0 is none.
    int _controlId = 0;
    int _entry = 0;    // its first waypoint in the path
    int _pathHead = 0; // of that path
};

} // namespace people
