#pragma once
// LeafCards: pictures of leaves and grass that turn to the viewer, so that nobody ever sees one from its edge. All
// corners of a card stand where it grows, and uv.x tells how far it reaches from there: whole centimetres before the
// point, the place in its picture behind it. foliage.glsl spreads it out.

#include "engine/render/Mesh.h"

namespace world {

// A square of leaves in a crown, `reach` metres from its middle to its edges. `outside` leads away from the crown.
void AddLeafCard(engine::MeshData& mesh, engine::Vector3 middle, float reach, engine::Vector3 outside,
                 engine::Color tint);

// A tuft that stands on `foot` and turns about it.
void AddTuftCard(engine::MeshData& mesh, engine::Vector3 foot, float reach, float height, engine::Color tint);

// How far leaves grow from there, in metres; 0 for all that isn't a corner of a card.
float GetCardReach(const engine::Vertex& vertex);

// To be called once all cards are there: from then on the bounds hold them, whichever way they turn.
void WidenByCards(engine::MeshData& mesh);

// Crowns as foliage.glsl shows them from there, for code that draws a plant itself.
engine::MeshData SpreadLeafCards(engine::MeshData plant, engine::Vector3 towardsViewer);

} // namespace world
