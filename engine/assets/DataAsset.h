#pragma once
// DataAsset: a table, a tuning, a catalogue, an event channel: data that objects of all scenes share.
//
//   class LevelTable : public engine::DataAsset {
//       DATA_ASSET(LevelTable, DataAsset)
//   public:
//       std::vector<int> experience;
//       FIELDS(experience)
//   };
//   DATA_ASSET_CODE(LevelTable)                                    // in its source file
//
//   content/Career/Levels.json:  { "type": "LevelTable", "experience": [0, 100, 250] }
//   Ref<LevelTable> levels = Resources::Load<LevelTable>("Career/Levels");
//
// There is one object for each file, for as long as the game runs; what is changed in it stays changed until then.

#include "engine/core/TypeInfo.h"

#include <string>

namespace engine {

class DataAsset : public Object {
    friend class Resources;

public:
    using Self = DataAsset;

    // The file's name without folder and ending, and where it is found.
    const std::string& GetName() const { return _name; }
    const std::string& GetPath() const { return _path; }
    void SetName(std::string name) { _name = std::move(name); }
    std::string_view GetDisplayName() const override { return _name; }
    virtual const TypeInfo& GetType() const { return GetStaticType(); }
    static const TypeInfo& GetStaticType();

protected:
    // Once, when the fields have been read. To refuse them, throw std::invalid_argument with field and reason.
    virtual void WhenLoaded() {}

private:
    std::string _name;
    std::string _path;
};

// A new asset that isn't in any file. It lives until DestroyAsset, or until the game ends.
DataAsset& CreateAsset(const TypeInfo& type, std::string name);
void DestroyAsset(DataAsset& asset);

template <class T>
T& CreateAsset(std::string name) {
    return static_cast<T&>(CreateAsset(T::GetStaticType(), std::move(name)));
}

} // namespace engine

#define DATA_ASSET(Class, Base)                                                                                        \
    friend struct ::engine::Access;                                                                                    \
                                                                                                                       \
public:                                                                                                                \
    using Self = Class;                                                                                                \
    using Super = Base;                                                                                                \
    static const ::engine::TypeInfo& GetStaticType();                                                                  \
    const ::engine::TypeInfo& GetType() const override { return GetStaticType(); }                                     \
                                                                                                                       \
private:

#define DATA_ASSET_CODE(Class)                                                                                         \
    const ::engine::TypeInfo& Class::GetStaticType() {                                                                 \
        static const ::engine::TypeInfo& type = []() -> const ::engine::TypeInfo& {                                    \
            static ::engine::TypeInfo made = ::engine::Access::MakeTypeInfo<Class>(#Class);                            \
            ::engine::TypeInfo::Register(made);                                                                        \
            return made;                                                                                               \
        }();                                                                                                           \
        return type;                                                                                                   \
    }                                                                                                                  \
    [[maybe_unused]] static const ::engine::TypeInfo& registered##Class = Class::GetStaticType();
