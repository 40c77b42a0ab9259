#pragma once
// Data assets and components that save themselves through the SaveSystem.

#include "engine/assets/DataAsset.h"
#include "engine/scene/Component.h"
#include "game/foundation/saving/JsonConvertor.h"
#include "game/foundation/saving/SaveSystem.h"

#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace foundation {

class ScriptableSaveData : public engine::DataAsset, public ISaveable {
    DATA_ASSET(ScriptableSaveData, DataAsset)

public:
    std::string GetSaveID() const override { return _saveID; }
    void SetSaveID(std::string id) { _saveID = std::move(id); }

    FIELDS(_saveID)

protected:
    std::string _saveID;
};

// Saves the fields that its class names in SAVED_FIELDS, as one JSON object.
class ScriptableAttributeSaveData : public ScriptableSaveData {
    DATA_ASSET(ScriptableAttributeSaveData, ScriptableSaveData)

public:
    engine::Event<> OnDataLoaded; // also when there was nothing to load
    engine::Event<> OnDataSaved;  // before the fields are read, so that listeners can still change them

    void Initialize() override {}
    std::string Save() override;
    // Fields that the text lacks stay as they are; so do those that it has a wrong value for, which throws in the end.
    void Load(const std::optional<std::string>& state) override;
};

// Saves one plain record that it makes and applies itself.
template <engine::HasRecordInfo T>
class ScriptableClassicSaveData : public ScriptableSaveData {
public:
    void Initialize() override {}
    std::string Save() override { return JsonConvertor::SerializeData(CreateSaveData()); }

    void Load(const std::optional<std::string>& state) override {
        if (!state || state->empty()) {
            LoadFromData(std::nullopt);
        } else {
            LoadFromData(JsonConvertor::DeSerializeData<T>(*state));
        }
    }

protected:
    virtual T CreateSaveData() = 0;
    virtual void LoadFromData(std::optional<T> data) = 0; // none when there was nothing to load
};

// A part whose text a SaveSubject gathers. Neither id nor text may hold "/" or "-|-".
class ISaveObserver {
public:
    virtual std::string GetSaveID() const = 0;
    virtual std::string Save() = 0;

protected:
    ~ISaveObserver() = default;
};

// Gathers the texts of several parts under one id.
class SaveSubject : public engine::Component, public ISaveable {
    COMPONENT(SaveSubject, Component)

public:
    using Pairs = std::vector<std::pair<std::string, std::string>>; // save id and text

    // The first of an id keeps its place.
    void AddSaveObserver(engine::Ref<ISaveObserver> observer);
    void RemoveSaveObserver(engine::Ref<ISaveObserver> observer);

    void Initialize() override {}
    std::string GetSaveID() const override { return std::string(GetType().name); }
    std::string Save() override;
    void Load(const std::optional<std::string>& state) override;

protected:
    virtual void WhenCreated() { SaveSystem::AddSaveable(this); }
    virtual void Load(const Pairs& pairs) = 0;

private:
    std::vector<std::pair<std::string, engine::Ref<ISaveObserver>>> saveObservers;
};

} // namespace foundation
