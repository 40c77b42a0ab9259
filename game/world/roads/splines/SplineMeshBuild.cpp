/*
 * Bends or places copies of source meshes along a spline and gathers them in a single mesh. Make
 * goes through the channels in order: ValidateChannel clamps the clip range, then a ChannelBuilder
 * appends that channel's vertices and corners to the shared MeshData, by Extrude or by Place. Both
 * go through Add, which moves each vertex into a frame that Stand finds at some distance along the
 * line. Problems become faults in the result and cost at most their own channel, except for a
 * missing spline, which ends the build.
 */
#include "game/world/roads/splines/SplineMeshBuild.h"

#include "engine/core/Format.h"

#include <algorithm>
#include <cmath>

namespace world {

using engine::MeshData;
using engine::Spline;
using engine::Vector3;

namespace {

// Ok and Fault are both built, Fault with the clamped range. SkipTransient passes over the channel
// without a report, and NullSpline ends the whole build.
enum class ChannelStatus {
    Ok,
    SkipTransient,
    NullSpline,
    Fault
};

// Makes the range one that can be built.
ChannelStatus ValidateChannel(const Spline* spline, double& clipFrom, double& clipTo, std::string& reason) {
    if (!spline) {
        reason = "Spline reference is null — this CustomSplineMesh has no SplinePath assigned.";
        return ChannelStatus::NullSpline;
    }
    const double from = clipFrom, to = clipTo;
    // NaN has to be caught first, as clamp would let it through. It opens the range to that end of
    // the line.
    clipFrom = std::isnan(from) ? 0.0 : std::clamp(from, 0.0, 1.0);
    clipTo = std::isnan(to) ? 1.0 : std::clamp(to, 0.0, 1.0);
    if (spline->GetPoints().size() < 2) {
        return ChannelStatus::SkipTransient;
    }
    // NaN equals nothing, so a replaced one is reported like a clamped one: -0.25 and 1.5 become 0
    // and 1, and give a Fault.
    if (clipFrom == from && clipTo == to) {
        return ChannelStatus::Ok;
    }
    reason =
        engine::Format("Channel clip range was outside [0,1] (clipFrom={0}, clipTo={1}) — clamped to ({2}, {3}) for "
                       "this build.",
                       from, to, clipFrom, clipTo);
    return ChannelStatus::Fault;
}

// Appends one channel to a mesh that may already hold others. It keeps references only, so its
// arguments must outlive it, and the channel's mesh must have readable data.
class ChannelBuilder {
public:
    ChannelBuilder(MeshData& mesh, const Spline& spline, const SplineMeshChannel& channel, float from, float to)
        : _mesh(mesh), _spline(spline), _channel(channel), _source(*channel.mesh->GetData()), _from(from), _to(to) {}

    // Each piece as long as its share, whatever the source's length.
    void Extrude() {
        const engine::Bounds bounds = _source.GetBounds();
        // The lower bound keeps a source that is flat along z from causing a division by zero.
        const float back = bounds.center.z - bounds.extents.z, length = std::max(bounds.extents.z * 2.0f, 1e-4f);
        const float piece = (_to - _from) / static_cast<float>(_channel.count);
        // Half of what is left out goes to either end. With 100 m, a count of 4 and a spacing of
        // 0.2, a piece has 25 m and the gap is 2.5 m, so the first copy reaches from 2.5 to 22.5 m
        // and the second from 27.5 to 47.5 m.
        const float gap = piece * _channel.spacing * 0.5f;
        for (int i = 0; i < _channel.count; ++i) {
            const float begin = _from + piece * static_cast<float>(i) + gap;
            const float end = begin + piece - 2.0f * gap;
            // Each vertex gets the frame at its own depth, so a source bends only as finely as it
            // is divided along z.
            Add([&](Vector3 place) { return Stand(engine::Lerp(begin, end, (place.z - back) / length)); }, false);
        }
    }

    // Equal distances as the crow flies.
    void Place() {
        constexpr float exact = 0.001f; // metres
        // Beyond this no further copy is begun. On a straight line of 100 m with a spacing of 24,
        // copies stand at 0, 24, 48, 72 and 96 m. The limit is 90 m, so that is all; with
        // useLastPart it is 99.9 m, and one more stands at 100 m.
        const float limit = _to - _spline.GetLength() * (_channel.useLastPart ? 0.001f : 0.1f);
        float distance = _from;
        PlaceAt(distance);
        while (_channel.spacing > 0.0f && distance < limit) {
            const Vector3 last = _spline.GetAtDistance(distance).position;
            float way = 0.0f;
            do { // never beyond: the line is at least as long as the way straight on
                // Goes on by what is still missing as the crow flies, which takes several rounds
                // in a bend. The least step of 1 mm makes sure that it ends.
                distance += std::max(_channel.spacing - way, exact);
                way = Distance(last, _spline.GetAtDistance(distance).position);
            } while (way < _channel.spacing - exact && distance < _to);
            // The last step may lead past the range, so the final copy can stand closer than the
            // spacing.
            distance = std::min(distance, _to);
            PlaceAt(distance);
        }
    }

private:
    struct Frame {
        Vector3 position, right, up, forward;
    };

    Frame Stand(float distance) const {
        const engine::SplineSample sample = _spline.GetAtDistance(distance);
        // Taken from the world's up, so right stays level and copies climb with the line but never
        // roll.
        const Vector3 right = Cross(Vector3::Up(), sample.direction).Normalized();
        const Vector3 up = Cross(sample.direction, right);
        return {sample.position + right * _channel.offset.x + up * _channel.offset.y, right, up, sample.direction};
    }

    void PlaceAt(float distance) {
        const Frame frame = Stand(distance);
        // One frame for the whole copy keeps it rigid; its depth is then added along the line's
        // direction.
        Add([&](Vector3) { return frame; }, true);
    }

    template <class GetFrame>
    void Add(GetFrame&& getFrame, bool keepsDepth) {
        // Corners count from the source's first vertex, so they are shifted: behind 24 vertices,
        // corner 5 becomes 29.
        const auto first = static_cast<std::uint32_t>(_mesh.vertices.size());
        for (engine::Vertex vertex : _source.vertices) {
            const Frame frame = getFrame(vertex.position);
            const Vector3 place = vertex.position, normal = vertex.normal;
            vertex.position = frame.position + frame.right * place.x + frame.up * place.y;
            if (keepsDepth) {
                vertex.position += frame.forward * place.z;
            }
            vertex.normal = frame.right * normal.x + frame.up * normal.y + frame.forward * normal.z;
            _mesh.vertices.push_back(vertex);
        }
        for (const std::vector<std::uint32_t>& corners : _source.submeshes) {
            for (const std::uint32_t corner : corners) {
                // Whatever submeshes the source has, they end up in the first one here.
                _mesh.submeshes[0].push_back(first + corner);
            }
        }
    }

    MeshData& _mesh;
    const Spline& _spline;
    const SplineMeshChannel& _channel;
    const MeshData& _source;
    const float _from, _to; // metres
};

} // namespace

SplineMeshBuild SplineMeshBuild::Make(const Spline* spline, std::span<const SplineMeshChannel> channels) {
    SplineMeshBuild build;
    for (std::size_t i = 0; i < channels.size(); ++i) {
        const SplineMeshChannel& channel = channels[i];
        if (!channel.mesh) {
            continue;
        }
        double from = channel.clipFrom, to = channel.clipTo;
        std::string reason;
        const ChannelStatus status = ValidateChannel(spline, from, to, reason);
        const auto report = [&](double percent, std::string text) {
            build.faults.push_back({static_cast<int>(i), channel.clipFrom, channel.clipTo, percent, std::move(text)});
        };
        // Before the status is looked at, or the reason for a null spline would be lost on the
        // early return.
        if (!reason.empty()) {
            report(to, std::move(reason));
        }
        if (status == ChannelStatus::NullSpline) {
            build.mesh = {};
            return build;
        }
        if (status == ChannelStatus::SkipTransient) {
            continue;
        }
        if (!channel.mesh->GetData()) {
            report(from, "The mesh \"" + channel.mesh->GetName() + "\" can't be read any more.");
            continue;
        }
        // From here on the range is in metres: shares of 0.25 and 0.75 on a line of 200 m are 50
        // and 150.
        const float length = spline->GetLength();
        ChannelBuilder builder(build.mesh, *spline, channel, static_cast<float>(from) * length,
                               static_cast<float>(to) * length);
        if (channel.type == SplineChannelType::Extrude) {
            builder.Extrude();
            continue;
        }
        builder.Place();
        // Written this way round so that NaN is reported, too. Place has then put a single copy
        // where the range begins.
        if (!(channel.spacing > 0.0f)) {
            report(from, engine::Format("Place channel spacing is {0}; it must be > 0. Placed one object only.",
                                        channel.spacing));
        }
    }
    return build;
}

} // namespace world
