/*
 * Collects rectangles whose layout is out of date and brings them up to date in Run. Notice queues
 * a rectangle and sets its _needsLayout; Run first looks for changed settings, then climbs from a
 * queued rectangle to the outermost group around it and lays out from there, width before height.
 * Sizes set on the way come back through NoticeResized and queue more, as may the handlers told
 * afterwards, so Run works in rounds. The lists below are shared by all callers and take no lock.
 */
#include "engine/ui/LayoutPass.h"

#include "engine/scene/Lifecycle.h"
#include "engine/ui/Label.h"

#include <algorithm>
#include <cstring>

namespace engine {

namespace {

// A handler of WhenRectChanged that always changes something more gets the rest in the next frame.
constexpr int mostRounds = 8;

// An entry counts while its rectangle's _needsLayout is set, so one that stands here twice is
// still laid out once.
std::vector<Ref<RectTransform>> waiting;
std::vector<Ref<RectTransform>> resized;
// Each part keeps its index here in _place, which lets Remove do without a search.
std::vector<LayoutPart*> parts;

template <class T>
Ref<T> FindEnabled(const RectTransform& rect) {
    const Ref<T> found = rect.GetComponent<T>();
    return found && found->IsEnabled() ? found : nullptr;
}

bool HasWhenRectChanged(const SceneObject& object) {
    return std::ranges::any_of(object.GetAllComponents(), [](const auto& component) {
        return component->GetType().callbacks.WhenRectChanged != nullptr;
    });
}

// Takes 8 bytes a step and fills up a shorter rest with zeros: 12 bytes make one full word and one
// with 4 bytes of data.
void Mix(std::uint64_t& hash, const void* bytes, std::size_t count) {
    constexpr std::size_t atOnce = sizeof hash;
    for (std::size_t i = 0; i < count; i += atOnce) {
        std::uint64_t word = 0;
        std::memcpy(&word, static_cast<const char*>(bytes) + i, std::min(atOnce, count - i));
        hash = (hash ^ word) * 0x100000001B3ull;
    }
}

// Of numbers and records of them, which is all that layout settings consist of.
void MixFields(std::uint64_t& hash, const RecordInfo& info, void* record) {
    // Goes field by field, because padding bytes between fields may differ while the values are
    // equal.
    info.VisitFields(record, [&hash](const Field& field, void* value) {
        if (field.type->kind == ValueKind::Record) {
            MixFields(hash, field.type->record(), value);
        } else {
            Mix(hash, value, field.type->size);
        }
    });
}

} // namespace

// --- What has to be done ---

void LayoutPass::Notice(RectTransform& rect) {
    if (!rect._needsLayout) {
        rect._needsLayout = true;
        waiting.emplace_back(&rect);
    }
}

void LayoutPass::NoticeTree(SceneObject& object) {
    object.VisitTree(false, [](const SceneObject& below) {
        if (const Ref<RectTransform> rect = below.GetComponent<RectTransform>()) {
            Notice(*rect);
        }
        return true;
    });
}

void LayoutPass::NoticeResized(RectTransform& rect) {
    if (!rect.GetObject().IsActive()) {
        return;
    }
    Notice(rect);
    if (!rect._wasResized && HasWhenRectChanged(rect.GetObject())) {
        rect._wasResized = true;
        resized.emplace_back(&rect);
    }
}

void LayoutPass::Add(LayoutPart& part) {
    part._place = parts.size();
    parts.push_back(&part);
    NoticeLayoutChanged(part.GetObject());
}

void LayoutPass::Remove(LayoutPart& part) {
    if (part._place >= parts.size() || parts[part._place] != &part) {
        return; // a class of its own didn't sign it on
    }
    // The last part fills the gap: removing A from A, B, C leaves C, B, and C's _place becomes 0.
    parts[part._place] = parts.back();
    parts[part._place]->_place = part._place;
    parts.pop_back();
    NoticeLayoutChanged(part.GetObject());
}

// Compares hashes, so whoever sets a field of a part needs no call to this class.
void LayoutPass::FindChangedSettings() {
    for (LayoutPart* part : parts) {
        std::uint64_t hash = 0;
        MixFields(hash, part->GetType().fields, static_cast<Object*>(part));
        if (hash != part->_settings) {
            part->_settings = hash;
            NoticeLayoutChanged(part->GetObject());
        }
    }
}

// --- Doing it ---

void LayoutPass::Run() {
    FindChangedSettings();
    for (int round = 0; round < mostRounds && !waiting.empty(); ++round) {
        // The list is taken out first, since laying out calls Notice, which would otherwise grow
        // the vector under this loop. New entries wait for the next round.
        for (const Ref<RectTransform>& rect : std::exchange(waiting, {})) {
            if (rect && rect->_needsLayout) { // unless it was done together with another one
                LayOutAround(*rect);
            }
        }
        TellResized();
    }
}

// The size of an object changes the group that it stands in, and that group's size the next one.
void LayoutPass::LayOutAround(RectTransform& rect) {
    rect._needsLayout = false;
    if (!rect.GetObject().IsActive()) {
        return;
    }
    RectTransform* outermost = &rect;
    while (const SceneObject* parent = outermost->GetObject().GetParent()) {
        const Ref<LayoutGroup> group = parent->GetComponent<LayoutGroup>();
        const Ref<RectTransform> above = parent->GetComponent<RectTransform>();
        if (!group || !group->IsEnabled() || !above) {
            break;
        }
        // The outer group won't reach this one, so it is laid out here, and the climb still goes
        // on from the parent.
        if (IsIgnored(*outermost)) {
            LayOut(*outermost); // the group passes it over
        }
        outermost = above.Get();
    }
    LayOut(*outermost);
}

void LayoutPass::LayOut(RectTransform& rect) {
    // The whole tree settles its widths before any height, as the height of wrapped text depends
    // on its width.
    for (const int axis : {0, 1}) {
        Measure(rect, axis);
        Arrange(rect, axis);
    }
}

// Children first.
void LayoutPass::Measure(RectTransform& rect, int axis) {
    if (const Ref<LayoutGroup> group = FindEnabled<LayoutGroup>(rect)) {
        for (RectTransform* child : group->GetArranged()) {
            Measure(*child, axis);
        }
        // The children have been measured by now, so the group can add up wishes that are current.
        group->_wishes[static_cast<std::size_t>(axis)] = group->Measure(axis);
    }
    const Ref<SizeFitter> fitter = FindEnabled<SizeFitter>(rect);
    if (fitter && (axis == 0 ? fitter->fitsWidth : fitter->fitsHeight)) {
        Vector2 size = rect.GetSize();
        // Without a group or text the preferred size is the own size, unless a LayoutElement
        // replaces it.
        size[axis] = GetWish(rect, axis).preferred;
        rect.SetSize(size);
    }
}

void LayoutPass::Arrange(RectTransform& rect, int axis) {
    if (const Ref<LayoutGroup> group = FindEnabled<LayoutGroup>(rect)) {
        group->Arrange(axis);
        for (RectTransform* child : group->GetArranged()) {
            Arrange(*child, axis);
        }
    }
    // Sizes set during this pass have set the flag again. Clearing it last makes the next round
    // skip those entries.
    rect._needsLayout = false;
}

void LayoutPass::TellResized() {
    for (const Ref<RectTransform>& rect : std::exchange(resized, {})) {
        if (rect) {
            // Cleared before the handler runs, so that a handler which resizes the object again
            // gets it queued again.
            rect->_wasResized = false;
            Lifecycle::Send(rect->GetObject(), "WhenRectChanged", &Callbacks::WhenRectChanged);
        }
    }
}

bool LayoutPass::IsIgnored(const RectTransform& rect) {
    const Ref<LayoutElement> element = FindEnabled<LayoutElement>(rect);
    return element && element->isIgnored;
}

LayoutWish LayoutPass::GetWish(const RectTransform& rect, int axis) {
    LayoutWish wish;
    if (const Ref<LayoutGroup> group = FindEnabled<LayoutGroup>(rect)) {
        wish = group->GetWish(axis);
    } else if (const Ref<Label> label = FindEnabled<Label>(rect)) {
        // Lines wrap at the width that the text has by now: widths are settled first.
        const float width = axis == 0 ? 0.0f : rect.GetSize().x;
        wish.smallest = label->GetSmallestSize(width)[axis];
        wish.preferred = label->GetPreferredSize(width)[axis];
    } else {
        // The own size, not the present one: an object 100 wide that a group has stretched to 150
        // still wishes for 100, and can shrink back.
        wish.smallest = rect.GetOwnSize()[axis];
        wish.preferred = wish.smallest;
    }
    if (const Ref<LayoutElement> element = FindEnabled<LayoutElement>(rect)) {
        // A negative value in the element means that it has no say in this direction; 0 does
        // replace.
        const auto replace = [axis](float& value, Vector2 own) {
            if (own[axis] >= 0.0f) {
                value = own[axis];
            }
        };
        replace(wish.smallest, element->smallestSize);
        replace(wish.preferred, element->preferredSize);
        replace(wish.flexible, element->flexibleSize);
    }
    // An element with a smallest size of 80 and a preferred one of 50 ends up preferring 80.
    wish.preferred = std::max(wish.preferred, wish.smallest);
    return wish;
}

} // namespace engine
