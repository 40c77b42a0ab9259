#pragma once
// MenuRecords: reads all that the player has saved, and reports how this session begins.

namespace gameflow {

class MenuRecords {
public:
    static void Load();

private:
    static void LogSessionStartContext();
};

} // namespace gameflow
