/*
 * Turns the graphics below a canvas into one list of quads and draws it, doing again only what has
 * changed. CanvasRenderer::Paint sends a CanvasWalk down the tree, where changed graphics paint
 * into meshes of their own, and joins these into the picture kept for the canvas. Upload hands a
 * new picture to the quad buffer, and DrawUploaded draws from that buffer, so it needs an Upload
 * before it. Screen canvases are uploaded before the cameras and drawn later, while world canvases
 * do both at once. When the glyph atlas moves on to another generation, earlier paintings no
 * longer count.
 */
#include "engine/ui/CanvasRenderer.h"

#include "engine/core/Guarded.h"
#include "engine/render/Camera.h"
#include "engine/render/InterfaceDrawing.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasPainter.h"
#include "engine/ui/GlyphTexture.h"
#include "engine/ui/Mask.h"

#include <algorithm>
#include <map>

namespace engine {

// What a graphic looked like when it painted itself, and its triangles.
struct PaintedGraphic {
    std::uint32_t version = 0;
    int atlasGeneration = 0;
    CanvasPlacement placement;
    Rect rect;
    Color color;
    std::shared_ptr<Material> material;
    std::vector<ClipArea> clips;

    CanvasMesh mesh;
    std::uint64_t number = 0; // another one for each painting
};

namespace {

bool AreSame(const CanvasPlacement& a, const CanvasPlacement& b) {
    return AreSame(a.right, b.right) && AreSame(a.up, b.up) && AreSame(a.origin, b.origin);
}

bool AreSame(Rect a, Rect b) { return AreSame(a.min, b.min) && AreSame(a.max, b.max); }

// Drops z, which lays a tilted graphic flat on the canvas: turned by 60 degrees about the y axis,
// its right becomes (0.5, 0) and it is drawn half as wide.
CanvasPlacement GetPlacement(const Matrix4x4& toCanvas) {
    const Vector3 right = toCanvas.GetColumn(0);
    const Vector3 up = toCanvas.GetColumn(1);
    const Vector3 origin = toCanvas.GetPosition();
    return {{right.x, right.y}, {up.x, up.y}, {origin.x, origin.y}};
}

} // namespace

// Goes down the tree of a canvas and gathers what shows.
class CanvasWalk {
public:
    explicit CanvasWalk(const Canvas& canvas) : _worldToCanvas(canvas.GetObject().GetWorldToLocal()) {
        Visit(canvas.GetObject(), GroupState());
    }

    std::vector<const PaintedGraphic*> shown;

private:
    void Visit(const SceneObject& object, const GroupState& above) {
        if (!object.IsActive() || object.IsBeingDestroyed()) {
            return;
        }
        const GroupState state = above.With(object);
        // A group at alpha 0 ends the walk here unless an independent group below it may still
        // show. An object without a group of its own does not end it, even at alpha 0.
        if (!(state.alpha > 0.0f) && HidesAllBelow(object)) {
            return;
        }
        const std::size_t clipCount = _clips.size();
        if (state.alpha > 0.0f) {
            if (const Ref<Graphic> graphic = object.GetComponent<Graphic>()) {
                Paint(*graphic, state.alpha);
            }
            // Comes after Paint, so a mask cuts what lies below it but not the graphic on its own
            // object.
            AddClip(object);
        }
        for (const SceneObject* child : object.GetChildren()) {
            Visit(*child, state);
        }
        // Takes back the clip of this object, so that its siblings are cut only by the masks above
        // them.
        _clips.resize(clipCount);
    }

    // Most screens of a ride are hidden at any time.
    static bool HidesAllBelow(const SceneObject& hidden) {
        const Ref<CanvasGroup> group = hidden.GetComponent<CanvasGroup>();
        return group && !group->HasIndependentGroupBelow();
    }

    void AddClip(const SceneObject& object) {
        const Ref<Mask> mask = object.GetComponent<Mask>();
        if (!mask || !mask->IsEnabled()) {
            return;
        }
        const CanvasPlacement placement = GetPlacement(_worldToCanvas * object.GetLocalToWorld());
        const Rect area = mask->GetArea();
        const std::array corners{placement.TransformPoint(area.min), placement.TransformPoint({area.max.x, area.min.y}),
                                 placement.TransformPoint(area.max),
                                 placement.TransformPoint({area.min.x, area.max.y})};
        _clips.push_back(ClipArea::FromCorners(corners, mask->isInverted));
    }

    void Paint(Graphic& graphic, float alpha) {
        const Color color = graphic._color * graphic._tint;
        if (!graphic.IsEnabled() || !(color.a * alpha > 0.0f)) {
            return;
        }
        PaintedGraphic now;
        now.version = graphic._version;
        // Read before painting: a graphic that makes the atlas move on while it paints keeps the
        // old generation, and so is painted once more on the next walk.
        now.atlasGeneration = GlyphAtlas::GetGeneration();
        now.placement = GetPlacement(_worldToCanvas * graphic.GetObject().GetLocalToWorld());
        now.rect = graphic.GetRect();
        // The alpha of the groups goes into the colour, so each step of a fading group paints its
        // graphics again.
        now.color = color.WithAlpha(color.a * alpha);
        if (!graphic._painted) {
            graphic._painted = std::make_shared<PaintedGraphic>();
        }
        PaintedGraphic& painted = *graphic._painted;
        // Material and clips are compared where they are and copied only for a new painting, which
        // spares unchanged graphics both copies.
        if (!LooksAsBefore(painted, now, graphic.material)) {
            now.material = graphic.material;
            now.clips = _clips;
            // The old mesh has to be taken out first, as the assignment below overwrites all of
            // painted.
            now.mesh = std::move(painted.mesh);
            now.mesh.Clear();
            painted = std::move(now);
            // The painter holds references to mesh and placement, so it gets those in their
            // lasting place and not the ones in now.
            PaintNow(graphic, painted);
        }
        shown.push_back(&painted);
    }

    bool LooksAsBefore(const PaintedGraphic& before, const PaintedGraphic& now,
                       const std::shared_ptr<Material>& material) const {
        return before.version == now.version && before.atlasGeneration == now.atlasGeneration &&
               AreSame(before.placement, now.placement) && AreSame(before.rect, now.rect) &&
               before.color == now.color && before.material == material && before.clips == _clips;
    }

    static void PaintNow(const Graphic& graphic, PaintedGraphic& painted) {
        static std::uint64_t lastNumber = 0;
        // Counts across all graphics and starts at 1, so an equal number means the very same
        // painting.
        painted.number = ++lastNumber;
        CanvasPainter painter(painted.mesh, painted.placement, painted.clips);
        Guarded("painting a graphic", [&] { graphic.Paint(painter, painted.color); });
        for (CanvasBatch& batch : painted.mesh.batches) {
            batch.material = painted.material;
        }
    }

    Matrix4x4 _worldToCanvas;
    std::vector<ClipArea> _clips;
};

namespace {

// A canvas as it was painted last.
struct PaintedCanvas {
    Ref<const Canvas> canvas;
    std::vector<std::uint64_t> numbers; // of the paintings that it consists of
    CanvasRenderer::Picture picture;
    QuadBuffer quads;
    // Begins at 0, a number that no finished picture has, so the first Upload fills the buffer.
    std::uint64_t uploaded = 0; // the number of the picture that is in there
};

PaintedCanvas& Find(const Canvas& canvas) {
    static std::map<ObjectId, PaintedCanvas> all;
    // Forgets canvases that are gone. The others stay where they are in the map, so a picture that
    // Paint returned outlasts further searches while its canvas lives.
    std::erase_if(all, [](const auto& entry) { return !entry.second.canvas; });
    PaintedCanvas& painted = all[canvas.GetId()];
    // A new entry has no canvas yet and would be thrown out by the next search without this.
    painted.canvas = &canvas;
    return painted;
}

const Material& GetPlainMaterial(bool hasPicture) {
    static const auto make = [](bool withPictures) {
        std::shared_ptr<Material> material = Material::Create("canvas", "Canvas");
        material->SetKeyword("WITHOUT_PICTURES", !withPictures);
        return material;
    };
    static const std::shared_ptr<Material> withPictures = make(true);
    static const std::shared_ptr<Material> withoutPictures = make(false);
    return hasPicture ? *withPictures : *withoutPictures;
}

// Paints it and brings over what has changed.
void Upload(const Canvas& canvas) {
    const CanvasMesh& mesh = CanvasRenderer::Paint(canvas).mesh;
    // Has to follow Paint, since painting text can still change the atlas.
    GlyphTexture::Update();
    PaintedCanvas& painted = Find(canvas);
    if (painted.uploaded != painted.picture.number) {
        painted.quads.Set(std::span<const CanvasVertex>(mesh.vertices));
        painted.uploaded = painted.picture.number;
    }
    painted.quads.Upload();
    for (const CanvasBatch& batch : mesh.batches) {
        if (batch.picture) {
            batch.picture->GetHandle(); // uploads it, too
        }
    }
}

void DrawUploaded(InterfaceDrawing& drawing, const Canvas& canvas) {
    PaintedCanvas& painted = Find(canvas);
    for (const CanvasBatch& batch : painted.picture.mesh.batches) {
        InterfaceBatch quads;
        quads.quads = &painted.quads;
        quads.firstQuad = batch.firstQuad;
        quads.quadCount = batch.quadCount;
        // A graphic without a material gets a plain one, chosen by whether this batch has a
        // picture.
        quads.material = batch.material ? batch.material.get() : &GetPlainMaterial(batch.picture != nullptr);
        quads.texture = batch.picture;
        quads.place = canvas.GetObject().GetLocalToWorld();
        drawing.Draw(quads);
    }
}

template <class Action>
void ForEachOnScreen(const Action& action) {
    for (const Ref<Canvas>& canvas : Canvas::GetAll()) {
        // Inner canvases are left out because the walk from the outermost one reaches their
        // graphics already.
        if (canvas->kind == CanvasKind::Screen && canvas->IsOutermost()) {
            action(*canvas);
        }
    }
}

int uploadedGeneration = 0; // of the signs on all that is on the screen

const Token uploadsScreen = InterfaceDrawing::BeforeCameras.Add([] {
    // Noted before the upload, so a change during it counts too: if 4 is noted and some painting
    // moves the atlas on to 5, drawsScreen finds 5 instead of 4 and uploads everything again.
    uploadedGeneration = GlyphAtlas::GetGeneration();
    ForEachOnScreen(Upload);
});

const Token drawsScreen = InterfaceDrawing::OnScreen.Add([](InterfaceDrawing& drawing) {
    if (uploadedGeneration != GlyphAtlas::GetGeneration()) {
        ForEachOnScreen(Upload); // signs that were painted first are somewhere else by now
    }
    ForEachOnScreen([&drawing](const Canvas& canvas) { DrawUploaded(drawing, canvas); });
});

const Token drawsWorld = InterfaceDrawing::OnWorld.Add([](InterfaceDrawing& drawing, Camera& camera) {
    for (const Ref<Canvas>& canvas : Canvas::GetAll()) {
        // The shift binds before the &, so this picks the layer's bit: for layer 5, a mask of 32
        // gives 1 and a mask of 16 gives 0.
        const bool isSeen = camera.cullingMask >> canvas->GetObject().GetLayer() & 1;
        if (canvas->kind == CanvasKind::World && canvas->IsOutermost() && isSeen) {
            CanvasRenderer::Draw(drawing, *canvas);
        }
    }
});

} // namespace

const CanvasRenderer::Picture& CanvasRenderer::Paint(const Canvas& canvas) {
    const int generation = GlyphAtlas::GetGeneration();
    CanvasWalk walk(canvas);
    if (generation != GlyphAtlas::GetGeneration()) {
        // Graphics stored with the older generation fail LooksAsBefore and paint again; the rest
        // keep their triangles.
        walk = CanvasWalk(canvas); // signs that were painted first are somewhere else by now
    }
    std::vector<std::uint64_t> numbers;
    // The numbers in drawing order stand for the whole picture. From 7, 8, 9, a new painting of
    // the second graphic may give 7, 12, 9, hiding it gives 7, 9, and swapping the first two gives
    // 8, 7, 9, so each of these is noticed.
    for (const PaintedGraphic* graphic : walk.shown) {
        numbers.push_back(graphic->number);
    }
    PaintedCanvas& painted = Find(canvas);
    // The test for 0 lets an empty canvas get its first picture, too, as its empty list equals the
    // one in a new entry.
    if (numbers != painted.numbers || painted.picture.number == 0) {
        painted.numbers = std::move(numbers);
        ++painted.picture.number;
        painted.picture.mesh.Clear();
        for (const PaintedGraphic* graphic : walk.shown) {
            painted.picture.mesh.Add(graphic->mesh);
        }
    }
    return painted.picture;
}

void CanvasRenderer::Draw(InterfaceDrawing& drawing, const Canvas& canvas) {
    Upload(canvas);
    DrawUploaded(drawing, canvas);
}

} // namespace engine
