#include "game/foundation/saving/ScriptableSaveData.h"

#include "engine/core/Text.h"

#include <algorithm>

namespace foundation {

DATA_ASSET_CODE(ScriptableSaveData)
DATA_ASSET_CODE(ScriptableAttributeSaveData)
COMPONENT_CODE(SaveSubject)

// The saved fields of a class and its bases, each class as a record of its own. The bases come first.
static std::vector<engine::RecordInfo> GetSavedFields(const engine::TypeInfo& type) {
    std::vector<engine::RecordInfo> classes;
    for (const engine::RecordInfo* info = &type.fields; info; info = info->base) {
        engine::RecordInfo saved = *info;
        saved.base = nullptr;
        saved.fields = info->savedFields;
        saved.fieldCount = info->savedFieldCount;
        classes.insert(classes.begin(), saved);
    }
    return classes;
}

std::string ScriptableAttributeSaveData::Save() {
    OnDataSaved.Raise();
    const engine::Object* self = this;
    engine::Json state(engine::Json::Members{});
    for (const engine::RecordInfo& saved : GetSavedFields(GetType())) {
        const engine::Json part = engine::ToJson(saved, self);
        for (const auto& [name, value] : part.AsMembers()) {
            state.Set(name, value);
        }
    }
    return state.Print();
}

void ScriptableAttributeSaveData::Load(const std::optional<std::string>& state) {
    std::string errors;
    if (state && !state->empty()) {
        const engine::Json json = JsonConvertor::Parse(*state);
        engine::Object* self = this;
        for (engine::RecordInfo field : GetSavedFields(GetType())) {
            const std::size_t count = std::exchange(field.fieldCount, 1); // one by one: a wrong value ends the reading
            for (std::size_t i = 0; i < count; ++i, ++field.fields) {
                std::string error;
                if (!engine::FromJson(json, field, self, error)) {
                    errors += (errors.empty() ? "" : "; ") + error;
                }
            }
        }
    }
    OnDataLoaded.Raise();
    if (!errors.empty()) {
        throw std::invalid_argument(errors);
    }
}

void SaveSubject::AddSaveObserver(engine::Ref<ISaveObserver> observer) {
    const std::string id = observer->GetSaveID();
    const bool isKnown = std::ranges::any_of(saveObservers, [&id](const auto& entry) { return entry.first == id; });
    if (!isKnown) {
        saveObservers.emplace_back(id, observer);
    }
}

void SaveSubject::RemoveSaveObserver(engine::Ref<ISaveObserver> observer) {
    std::erase_if(saveObservers, [id = observer->GetSaveID()](const auto& entry) { return entry.first == id; });
}

std::string SaveSubject::Save() {
    std::vector<std::string> parts;
    for (const auto& [id, observer] : saveObservers) {
        if (observer) {
            parts.push_back(id + "-|-" + observer->Save());
        }
    }
    return engine::Join(parts, "/");
}

void SaveSubject::Load(const std::optional<std::string>& state) {
    if (!state || state->empty()) {
        return;
    }
    Pairs pairs;
    for (const std::string& part : engine::Split(*state, '/')) {
        const std::size_t separator = part.find("-|-");
        if (separator == std::string::npos) {
            throw std::invalid_argument("the part \"" + part + "\" has no id");
        }
        const std::string rest = part.substr(separator + 3);
        pairs.emplace_back(part.substr(0, separator), rest.substr(0, rest.find("-|-")));
    }
    Load(pairs);
}

} // namespace foundation
