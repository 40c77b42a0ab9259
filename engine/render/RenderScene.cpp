#include "engine/render/RenderScene.h"

#include "engine/core/Workers.h"
#include "engine/render/MeshFormat.h"
#include "engine/scene/MovedObjects.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine {

namespace {

struct Group {
    LodGroup* component = nullptr; // null is a free place
    std::uint32_t poseVersion = 0;
    std::uint8_t shownLevels = 0xFF;
    std::uint8_t dissolved = 0; // 0..255, when two are shown
    std::uint8_t levelCount = 0;
    float size = 0.0f; // as the component had it
    Vector3 localCenter{};
    Vector3 center{};                               // in the world
    std::array<float, LodGroup::mostLevels> ends{}; // metres, for a distance scale of 1
};

// Never destroyed: renderers in static variables sign off while the program ends. A list that grows would copy
// megabytes in the middle of a ride; memory that was only set aside costs nothing until it is filled.
template <class T>
std::vector<T>& MakeLongList() {
    constexpr std::size_t manyRenderers = 1 << 18;
    auto* list = new std::vector<T>;
    list->reserve(manyRenderers);
    return *list;
}

std::vector<SceneBox>& boxes = MakeLongList<SceneBox>();
std::vector<SceneItem>& items = MakeLongList<SceneItem>();
// The first is for renderers without a group: always all levels.
std::vector<Group>& groups = *new std::vector<Group>(1);
std::vector<int>& freeGroups = *new std::vector<int>;

constexpr std::uint32_t never = ~0u;

void UpdatePlace(SceneBox& box, SceneItem& item) {
    const Matrix4x4& place = item.object->GetLocalToWorld();
    item.poseVersion = item.object->GetPoseVersion();
    item.mesh = item.renderer->mesh.get();
    item.meshVersion = item.mesh ? item.mesh->GetVersion() : never;
    for (int row = 0; row < 3; ++row) {
        item.rows[static_cast<std::size_t>(row)] = {place.At(row, 0), place.At(row, 1), place.At(row, 2),
                                                    place.At(row, 3)};
    }
    item.isMirrored = Dot(place.GetColumn(0), Cross(place.GetColumn(1), place.GetColumn(2))) < 0.0f;
    box.bounds = item.mesh ? item.mesh->GetBounds().Transformed(place) : Bounds{place.GetPosition(), {}};
}

void UpdateItem(SceneBox& box, SceneItem& item) {
    const Mesh* mesh = item.renderer->mesh.get();
    if (item.poseVersion != item.object->GetPoseVersion() || item.mesh != mesh ||
        (mesh && item.meshVersion != mesh->GetVersion())) {
        UpdatePlace(box, item);
    }
    box.shadowCasting = item.renderer->shadowCasting;
    box.isShown = mesh && !item.renderer->isForcedOff;
}

void UpdateGroup(Group& group) {
    if (!group.component) {
        return;
    }
    const LodGroup& component = *group.component;
    const SceneObject& object = component.GetObject();
    if (group.poseVersion == object.GetPoseVersion() && group.size == component.size &&
        group.localCenter == component.localCenter) {
        return;
    }
    const Vector3 scale = object.GetWorldScale();
    const float size = component.size * std::max({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)});
    group.size = component.size;
    group.localCenter = component.localCenter;
    group.center = object.TransformPoint(component.localCenter);
    group.poseVersion = object.GetPoseVersion();
    group.levelCount = static_cast<std::uint8_t>(component.GetLevels().size());
    for (std::size_t i = 0; i < group.levelCount; ++i) {
        const float height = component.GetLevels()[i].transitionHeight;
        group.ends[i] = height > 0.0f ? size * 0.5f / height : infinity;
    }
}

void ChooseLevel(Group& group, const LodView& view) {
    // Seen without perspective, a thing looks as large as from the distance where it fills as much of the picture.
    const float distance =
        view.isOrthographic ? view.pictureHeight * 0.5f : Distance(group.center, view.eye) / view.distanceScale;
    group.dissolved = 0;
    if (group.component && group.component->isGroundCover && distance >= view.groundCoverEnd) {
        group.shownLevels = 0;
        return;
    }
    std::size_t level = 0;
    while (level + 1 < group.levelCount && distance >= group.ends[level] * view.detailShare) {
        ++level;
    }
    level += level + 1 == group.levelCount && distance >= group.ends[level] ? 1 : 0;
    group.shownLevels = level < group.levelCount ? static_cast<std::uint8_t>(1u << level) : 0;
    const float reach = group.component ? group.component->dissolve : 0.0f;
    if (reach > 0.0f && level + 1 < group.levelCount) {
        const float end = group.ends[level] * view.detailShare;
        const float share = 1.0f - (end - distance) / (end * reach);
        if (share > 0.0f) {
            group.shownLevels |= static_cast<std::uint8_t>(2u << level);
            group.dissolved = static_cast<std::uint8_t>(Clamp(share * 255.0f, 1.0f, 255.0f));
        }
    }
}

bool IsLevelShown(const SceneBox& box) {
    return groups[static_cast<std::size_t>(box.lodGroup)].shownLevels & box.lodLevels;
}

} // namespace

void RenderScene::Add(MeshRenderer& renderer) {
    renderer._place = static_cast<int>(items.size());
    items.push_back({.renderer = &renderer,
                     .object = &renderer.GetObject(),
                     .mesh = nullptr,
                     .meshVersion = never,
                     .poseVersion = never,
                     .isMirrored = false,
                     .rows = {}});
    boxes.push_back({.bounds = {},
                     .lodGroup = renderer._lodGroup,
                     .lodLevels = renderer._lodLevels,
                     .layer = static_cast<std::uint8_t>(renderer.GetObject().GetLayer()),
                     .shadowCasting = renderer.shadowCasting,
                     .isShown = false});
}

void RenderScene::Remove(MeshRenderer& renderer) {
    if (renderer._place < 0) {
        return;
    }
    const auto place = static_cast<std::size_t>(renderer._place);
    items[place] = items.back();
    boxes[place] = boxes.back();
    items[place].renderer->_place = renderer._place;
    items.pop_back();
    boxes.pop_back();
    renderer._place = -1;
}

void RenderScene::AddGroup(LodGroup& group) {
    if (freeGroups.empty()) {
        freeGroups.push_back(static_cast<int>(groups.size()));
        groups.emplace_back();
    }
    group._place = freeGroups.back();
    freeGroups.pop_back();
    groups[static_cast<std::size_t>(group._place)] = {.component = &group, .poseVersion = never};
}

void RenderScene::RemoveGroup(LodGroup& group) {
    if (group._place == 0) {
        return;
    }
    groups[static_cast<std::size_t>(group._place)] = {};
    freeGroups.push_back(group._place);
    group._place = 0;
}

std::vector<const LodGroup*> RenderScene::FindGroups(Vector3 around, float reach) {
    std::vector<const LodGroup*> found;
    for (const Group& group : groups) {
        if (group.component && Distance(group.component->GetObject().GetPosition(), around) <= reach) {
            found.push_back(group.component);
        }
    }
    return found;
}

void RenderScene::UpdateLod(const MeshRenderer& renderer) {
    if (renderer._place >= 0) {
        boxes[static_cast<std::size_t>(renderer._place)].lodGroup = renderer._lodGroup;
        boxes[static_cast<std::size_t>(renderer._place)].lodLevels = renderer._lodLevels;
    }
}

// Many of a city's thousands are looked at for each picture, and hardly any has changed: that goes side by side.
void RenderScene::Update(const LodView& view, LayerMask layers) {
    ParallelFor(groups.size(), 2048, [&view](std::size_t first, std::size_t end) {
        for (std::size_t i = std::max<std::size_t>(first, 1); i < end; ++i) {
            UpdateGroup(groups[i]);
            ChooseLevel(groups[i], view);
        }
    });
    UpdateLayers();
    ParallelFor(items.size(), 4096, [layers](std::size_t first, std::size_t end) {
        for (std::size_t i = first; i < end; ++i) {
            // Nearly all are passed over: asking each what has changed would take longer than drawing some.
            if (layers >> boxes[i].layer & 1u && IsLevelShown(boxes[i])) {
                UpdateItem(boxes[i], items[i]);
            }
        }
    });
}

void RenderScene::UpdateLayers() {
    static int seenChanges = 0;
    if (const int changes = MovedObjects::layerChanges; std::exchange(seenChanges, changes) != changes) {
        for (std::size_t i = 0; i < items.size(); ++i) {
            boxes[i].layer = static_cast<std::uint8_t>(items[i].object->GetLayer());
        }
    }
}

void RenderScene::FindInside(std::span<const Plane> planes, LayerMask layers, std::vector<std::uint32_t>& found) {
    found.clear();
    for (std::size_t i = 0; i < boxes.size(); ++i) {
        const SceneBox& box = boxes[i];
        if (IsLevelShown(box) && box.isShown && layers >> box.layer & 1u && IsBoxInside(planes, box.bounds)) {
            found.push_back(static_cast<std::uint32_t>(i));
        }
    }
}

std::uint32_t RenderScene::GetDissolving(const SceneBox& box) {
    const Group& group = groups[static_cast<std::size_t>(box.lodGroup)];
    if (group.dissolved == 0) {
        return 0;
    }
    const std::uint32_t nearer = group.shownLevels & (~group.shownLevels + 1u); // the lowest bit
    return std::uint32_t{group.dissolved} << InstanceFlags::dissolvedShift |
           (box.lodLevels & nearer ? InstanceFlags::isDissolving : 0u);
}

const SceneBox& RenderScene::GetBox(std::uint32_t number) { return boxes[number]; }
const SceneItem& RenderScene::GetItem(std::uint32_t number) { return items[number]; }
std::size_t RenderScene::GetCount() { return items.size(); }

} // namespace engine
