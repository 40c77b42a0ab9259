#pragma once
// MenuScene: the company's menu, and the yard that lies behind its screens as a scene of its own.

namespace menus {

void RegisterMenuScenes();

} // namespace menus
