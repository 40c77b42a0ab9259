// A page with all that stands beside roads, model by model, and what each costs.

#include "engine/core/DateTime.h"
#include "engine/core/Format.h"
#include "engine/scene/Scene.h"
#include "game/devtools/testground/TestGround.h"
#include "game/devtools/testground/TesterPanel.h"
#include "game/devtools/testground/roads/EnvironmentAssetMetadata.h"
#include "game/devtools/testground/roads/TileStage.h"
#include "game/world/tiles/dressing/DressingModels.h"

#include <map>

using namespace engine;
using world::DressingModels;
using world::ModelAsset;

namespace devtools {

namespace {

EnvironmentAssetCategory GetCategory(const std::string& folder) {
    static const std::map<std::string, EnvironmentAssetCategory, std::less<>> categories{
        {"Houses", EnvironmentAssetCategory::Building},   {"Temples", EnvironmentAssetCategory::Building},
        {"Trees", EnvironmentAssetCategory::Vegetation},  {"Avenue", EnvironmentAssetCategory::Vegetation},
        {"Street", EnvironmentAssetCategory::Vegetation}, {"Bushes", EnvironmentAssetCategory::Vegetation},
        {"Median", EnvironmentAssetCategory::Vegetation}, {"Groves", EnvironmentAssetCategory::Vegetation},
        {"Grass", EnvironmentAssetCategory::Vegetation},  {"Fields", EnvironmentAssetCategory::Vegetation}};
    const auto known = categories.find(folder);
    return known == categories.end() ? EnvironmentAssetCategory::Prop : known->second;
}

std::int64_t CountTriangles(const Mesh& mesh) {
    std::int64_t triangles = 0;
    for (int i = 0; i < mesh.GetSubmeshCount(); ++i) {
        triangles += mesh.GetSubmesh(i).indexCount / 3;
    }
    return triangles;
}

std::int64_t MeasureTextures(const Material& material) {
    std::int64_t bytes = 0;
    for (const ShaderValues::Entry& entry : material.values.GetAll()) {
        if (const auto* texture = std::get_if<std::shared_ptr<Texture>>(&entry.value); texture && *texture) {
            bytes += static_cast<std::int64_t>((*texture)->GetMemory());
        }
    }
    return bytes;
}

class ModelTester : public Component {
    COMPONENT(ModelTester, Component)

private:
    void WhenStarted() {
        _paths = DressingModels::Get().GetPaths();
        TesterPanel& panel = TesterPanel::Add(GetObject());
        panel.AddButton("Next", this, [this] { Show(_shown + 1); });
        panel.AddButton("Last", this, [this] { Show(_shown + _paths.size() - 1); });
        panel.AddButton("Approve", this, [this] { Judge(AssetStatus::Approved); });
        panel.AddButton("Needs work", this, [this] { Judge(AssetStatus::NeedsArtistFix); });
        Show(0);
        panel.Say([this] { return Describe(); });
    }

    void WhenDestroyed() {
        for (const auto& [path, record] : _records) {
            DestroyAsset(*record);
        }
    }

    void Show(std::size_t index) {
        _shown = index % _paths.size();
        if (_model) {
            _model->Destroy();
        }
        const ModelAsset& asset = DressingModels::Get().Find(_paths[_shown]).front();
        _model = &asset.Place(GetObject(), {}, {});
        const Vector3 middle = asset.bounds.center;
        LookFromTheAir(middle + Vector3{0.5f, 0.35f, -1.0f} * (2.0f + asset.bounds.GetSize().Length()), middle);
        Measure(asset);
    }

    // Anew each time: textures are in memory once they have been drawn.
    void Measure(const ModelAsset& asset) {
        const std::string& path = _paths[_shown];
        Ref<EnvironmentAssetMetadata>& record = _records[path];
        if (!record) {
            record = &CreateAsset<EnvironmentAssetMetadata>(path);
            record->Populate({.assetId = path,
                              .displayName = asset.name,
                              .category = GetCategory(path.substr(0, path.find('/'))),
                              .profileId = asset.material->name});
        }
        record->SetMeasurements(static_cast<int>(asset.levels.size()), asset.levels.front()->GetSubmeshCount(),
                                CountTriangles(*asset.levels.front()), MeasureTextures(*asset.material));
    }

    void Judge(AssetStatus status) { _records[_paths[_shown]]->SetStatus(status, WallClock::GetUtcNow().ToIsoText()); }

    std::string Describe() const {
        const EnvironmentAssetMetadata& record = *_records.at(_paths[_shown]);
        return Format("{0} of {1}: {2}\n{3}, {4}\n{5} triangles, {6} levels\n{7} KB of textures", _shown + 1,
                      _paths.size(), record.identity.assetId, record.identity.category, record.status,
                      record.triangleCountLod0, record.lodCount, record.estimatedTextureBytes / 1024);
    }

    // All made at run time.
    std::vector<std::string> _paths;
    std::size_t _shown = 0;
    Ref<SceneObject> _model;
    std::map<std::string, Ref<EnvironmentAssetMetadata>> _records;
};

COMPONENT_CODE(ModelTester)

const TestPages pages = {
    {"models", TestBase::Sky, "all that stands beside roads, and what it costs to draw", &AddTester<ModelTester>},
};

} // namespace

} // namespace devtools
