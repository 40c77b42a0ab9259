#pragma once
// IndexPool: hands out small numbers that nobody else has: the one returned last, else the lowest that is free.

#include <vector>

namespace traffic {

class IndexPool {
public:
    // Holds 0 to maxCount - 1 at first.
    explicit IndexPool(int maxCount);

    int GetMaxIndexExclusive() const { return _maxIndexExclusive; }
    void SetMaxIndexExclusive(int count) { _maxIndexExclusive = count; } // 0 has no bound

    // -1 when all are out, which is logged.
    int GetIndex();
    // Each once. Those below 0 are ignored.
    void Return(int index);

private:
    std::vector<int> pool;
    int lastIndex;
    int _maxIndexExclusive = 0;
};

} // namespace traffic
