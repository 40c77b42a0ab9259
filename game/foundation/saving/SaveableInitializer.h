#pragma once
// SaveableInitializer: the object that names all data assets which save themselves, and starts the SaveSystem with
// them. The template "SaveableInitializer" carries it; whoever adds such an asset adds it there.

#include "engine/scene/Component.h"
#include "game/foundation/saving/ScriptableSaveData.h"

namespace foundation {

class SaveableInitializer : public engine::Component {
    COMPONENT(SaveableInitializer, Component)

public:
    std::vector<engine::Ref<ScriptableSaveData>> scriptableSaveDatas;

    // Makes the template known, as yet without assets.
    static void RegisterTemplate();
    // At start-up, before the first scene; once.
    static void Initialize();
    static void ResetStatics() { initialized = false; }

    void Init();

    FIELDS(scriptableSaveDatas)

private:
    static inline bool initialized = false;
};

} // namespace foundation
