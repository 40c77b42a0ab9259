/*
 * Keeps the clock of one crowd character and turns it into positions in a baked animation texture,
 * which reach the shader through the renderer's tint. It plays in one of three ways: a single clip
 * (_a), a fade from _a to _b, or a lasting blend of two clips that share one _phase.
 * UpdateAnimation moves the times on each call, but pushes a picture and steps the GPUAnimator
 * only as often as the distance band allows. Near characters that are just changing clips get a
 * freshly computed pose in a borrowed LivePoses row instead of blended baked rows. Carried objects
 * are placed along with each picture, and GPUACrowdDriver runs all this for the instances below
 * its object.
 */
#include "game/people/crowd/GPUAnimatorInstance.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/scene/Scene.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/people/crowd/GPUAnimator.h"
#include "game/people/crowd/LivePoses.h"
#include "game/people/figures/MotionBaker.h"

#include <algorithm>
#include <cmath>
#include <unordered_set>

namespace people {

using engine::Clamp01;
using foundation::GameDebug;

COMPONENT_CODE(GPUAnimatorInstance)

namespace {

constexpr float fadeIntoBlend = 0.25f; // seconds
// Keeps time / length below 1. At exactly 1, GetPosition would point at the first row of the clip
// that follows in the texture.
constexpr float beforeEnd = 0.0001f;   // seconds before its end at which a clip is held

// A rate of 0 or less counts as one picture a second, which avoids dividing by zero.
float GetInterval(int rate) { return 1.0f / static_cast<float>(std::max(rate, 1)); }

float GetFraction(float value) { return value - std::floor(value); }

} // namespace

// --- Life ---

void GPUAnimatorInstance::WhenCreated() {
    _renderer = GetComponent<engine::MeshRenderer>();
    _animator = GetComponent<GPUAnimator>();
    UpgradeLegacyAttachments();
    BuildSocketCache();
    // ClampClip needs at least one clip, hence the check first.
    clipIndex = HasClips() ? ClampClip(clipIndex) : 0;
    _a.clip = clipIndex;
    _isStopped = !playAutomatically;
    _pushInterval = GetInterval(lodUpdateRates.empty() ? 1 : lodUpdateRates.front());
    // GetPosition divides by totalFrameCount, so an empty bake is never updated.
    _canUpdate = HasClips() && animationData->totalFrameCount > 0;
    if (_renderer && !lodMeshes.empty()) {
        _renderer->mesh = lodMeshes.front();
    }
    // Squared once here, because UpdateAnimation is given squared distances and so needs no root.
    for (float distance : lodDistances) {
        _bandEnds.push_back(distance * distance);
    }
    if (_canUpdate && _renderer && !_renderer->materials.empty()) {
        PrimeCrowdMaterial(*_renderer->materials.front(), *animationData);
    }
    // Show sends rigScale to the shader with every picture, so for a bake that can't use it, it is
    // set back to 1 and not merely complained of.
    if (animationData && !animationData->poseOnly && !engine::Approximately(rigScale, 1.0f)) {
        GameDebug::LogWarning(engine::Format("[GPUAnimatorInstance] '{0}': rigScale {1} ignored — '{2}' is a legacy "
                                             "bind-pose-folded bake. Re-bake to use it.",
                                             GetObject().GetName(), rigScale, animationData->GetName()));
        rigScale = 1.0f;
    }
}

void GPUAnimatorInstance::WhenDisabled() { EndPose(); }

bool GPUAnimatorInstance::HasClips() const { return animationData && !animationData->clips.empty(); }

// Only for a bake with clips: with none the upper bound would be -1, below the lower one, which
// std::clamp doesn't allow. Callers ask HasClips first.
int GPUAnimatorInstance::ClampClip(int clip) const {
    return std::clamp(clip, 0, static_cast<int>(animationData->clips.size()) - 1);
}

const ClipInfo& GPUAnimatorInstance::GetClip(int clip) const {
    return animationData->clips[static_cast<std::size_t>(ClampClip(clip))];
}

// --- Playing ---

// What all ways to play have in common: the next update shows it.
void GPUAnimatorInstance::BeginPlaying(int clip) {
    _isFinished = false;
    _isStopped = false;
    // A full interval counts as waited, so the next UpdateAnimation pushes at once, even far away
    // where pictures are rare.
    _pushTime = _pushInterval;
    OnPlay.Raise(clip);
}

// A hard cut: any fade or blend is dropped and the clip starts at 0. An index out of range is
// clamped to the nearest clip.
void GPUAnimatorInstance::Play(int clip) {
    if (!HasClips()) {
        return;
    }
    clipIndex = ClampClip(clip);
    _a = {clipIndex, 0.0f};
    _isFading = false;
    _isBlending = false;
    _blendWeight = 0.0f;
    // Otherwise AdvanceTimes would still jump to timeOffset.
    _isStarted = true;
    BeginPlaying(clipIndex);
}

void GPUAnimatorInstance::Play(std::string_view clipName) {
    // An unknown name gives -1 and changes nothing; what was playing goes on.
    const int clip = HasClips() ? animationData->FindClipIndex(clipName) : -1;
    if (clip >= 0) {
        Play(clip);
    }
}

// Until the fade is over, clipIndex and _a stay with the old clip, and AdvanceFade hands over at
// the end. A call during a fade starts a new one from that old clip and forgets the previous
// target.
void GPUAnimatorInstance::PlayWithTransition(int clip, float seconds) {
    if (!HasClips()) {
        return;
    }
    clip = ClampClip(clip);
    // There is nothing to fade between a clip and itself, so it starts again from 0.
    if (clip == clipIndex && !_isFading) {
        Play(clip);
        return;
    }
    // A gait ends where its feet are.
    _a = {clipIndex, _isBlending ? _phase * GetClip(clipIndex).clipLength : _a.time};
    _b = {clip, 0.0f};
    _blendWeight = 0.0f;
    _fadeElapsed = 0.0f;
    // AdvanceFade divides by this, so a fade of 0 seconds becomes a very short one.
    _fadeSeconds = std::max(seconds, 0.01f);
    _isFading = true;
    _isBlending = false;
    BeginPlaying(clip);
}

void GPUAnimatorInstance::PlayWithTransition(std::string_view clipName, float seconds) {
    const int clip = HasClips() ? animationData->FindClipIndex(clipName) : -1;
    if (clip >= 0) {
        PlayWithTransition(clip, seconds);
    }
}

// Made to be called again and again with a new weight: only the first call leaves the single clip
// or fade, and later ones change clips and weight while _phase runs on. OnPlay is not raised.
void GPUAnimatorInstance::SetBlend(int clipA, int clipB, float weight) {
    if (!HasClips()) {
        return;
    }
    if (!_isBlending) {
        _isFading = false;
        _isFinished = false;
        _isStopped = false;
        _isStarted = true;
        _pushTime = _pushInterval;
        // A gait keeps its step.
        _phase = Clamp01(GetFraction(_a.time / GetClip(clipIndex).GetSafeLength()));
        _isBlending = true;
        // Starts the short fade into the blend that IsChanging and GetPose measure. _a stands
        // still from here on and is the pose that is faded from.
        _blendSeconds = 0.0f;
    }
    _blendA = ClampClip(clipA);
    _blendB = ClampClip(clipB);
    _blendWeight = Clamp01(weight);
    // The heavier clip counts as the current one, and at exactly 0.5 that is the second.
    clipIndex = _blendWeight >= 0.5f ? _blendB : _blendA;
}

void GPUAnimatorInstance::SetBlend(std::string_view clipA, std::string_view clipB, float weight) {
    if (!HasClips()) {
        return;
    }
    const int a = animationData->FindClipIndex(clipA);
    const int b = animationData->FindClipIndex(clipB);
    // A missing first clip is replaced by the current one and a missing second by the first, so
    // one known name still plays alone.
    const int first = a >= 0 ? a : clipIndex;
    SetBlend(first, b >= 0 ? b : first, weight);
}

// The last picture stays up, since UpdateAnimation returns early from now on. A fade is cut off
// without reaching its target, so clipIndex remains the old clip.
void GPUAnimatorInstance::Stop() {
    _isFading = false;
    _isStopped = true;
    OnStop.Raise();
}

void GPUAnimatorInstance::SetTimeOffset(float share) {
    timeOffset = Clamp01(share);
    // The next AdvanceTimes outside a blend jumps to the offset: 0.25 in a clip of 2 seconds
    // starts at 0.5 seconds.
    _isStarted = false;
}

// Without clips it counts as looping, which also keeps GetClip away from an empty list.
bool GPUAnimatorInstance::CurrentClipLoops() const { return !HasClips() || GetClip(clipIndex).loop; }

bool GPUAnimatorInstance::IsPlaying() const { return !_isStopped && (CurrentClipLoops() || !_isFinished); }

float GPUAnimatorInstance::GetNormalizedTime() const {
    if (!HasClips()) {
        return 0.0f;
    }
    if (_isBlending) {
        return _phase;
    }
    // A finished clip reports a full 1, though its time is held just short of the end. During a
    // fade this is still the old clip's time.
    return _isFinished ? 1.0f : GetFraction(_a.time / GetClip(_a.clip).GetSafeLength());
}

// --- Each frame ---

void GPUAnimatorInstance::TickAnimator() {
    if (_animator) {
        _animator->UpdateAnimator();
    }
}

void GPUAnimatorInstance::UpdateAnimation(float deltaTime, float squaredDistance) {
    if (_isStopped || !_canUpdate) {
        return;
    }
    // Times move on in every call and follow speed, while _pushTime below counts unscaled time. So
    // a faster character isn't drawn more often.
    AdvanceTimes(deltaTime * speed);
    ChooseBand(squaredDistance);
    _pushTime += deltaTime;
    // What is left over carries on, but at most one interval of it: at 10 pictures a second a
    // frame of 0.35 seconds leaves 0.25, cut to 0.1, so the next call pushes once more and then
    // the rhythm is back.
    if (_pushTime < _pushInterval) {
        return;
    }
    // After a long frame one picture is enough.
    _pushTime = std::min(_pushTime - _pushInterval, _pushInterval);
    PushToGpu();
    // Has to follow the change of _pushTime: a clip started in this step sets it to a full
    // interval, which the subtraction would undo, and the new clip would show late.
    TickAnimator();
}

void GPUAnimatorInstance::AdvanceTimes(float seconds) {
    if (_isBlending) {
        _blendSeconds += seconds;
        const float lengthA = GetClip(_blendA).clipLength, lengthB = GetClip(_blendB).clipLength;
        // Both clips run through one phase, at a length between theirs, so their steps stay
        // together. With lengths of 1.2 and 0.8 seconds and weight 0.5 a round takes 1 second, and
        // 0.1 seconds add 0.1 to the phase.
        _phase = GetFraction(_phase + seconds / std::max(lengthA + (lengthB - lengthA) * _blendWeight, 0.001f));
        return;
    }
    if (!_isStarted) {
        _isStarted = true;
        _a.time = timeOffset * GetClip(_a.clip).clipLength;
    }
    AdvanceClipA(seconds);
    // Asked only after clip A has moved, so a fade that a listener of OnClipFinished starts is
    // advanced in the same call.
    if (_isFading) {
        AdvanceFade(seconds);
    }
}

// Whether it reached its end and is held there.
static bool Advance(float& time, const ClipInfo& clip, float seconds) {
    // A loop wraps however many rounds a long frame covers: 2.5 seconds in a clip of 1 second
    // become 0.5. Other clips stop just before their end.
    const float length = clip.GetSafeLength();
    time += seconds;
    if (time < length) {
        return false;
    }
    time = clip.loop ? time - length * std::floor(time / length) : length - beforeEnd;
    return !clip.loop;
}

void GPUAnimatorInstance::AdvanceClipA(float seconds) {
    const ClipInfo& clip = GetClip(_a.clip);
    // Held until something new is played, so OnClipFinished isn't raised again in every frame.
    if (_isFinished) {
        _a.time = clip.GetSafeLength() - beforeEnd;
        return;
    }
    if (Advance(_a.time, clip, seconds)) {
        // Set before the event, because a listener may call Play, which clears it again;
        // afterwards it would mark the new clip as finished.
        _isFinished = true;
        OnClipFinished.Raise(_a.clip);
    }
}

void GPUAnimatorInstance::AdvanceFade(float seconds) {
    // The seconds were already multiplied by speed. Dividing takes that out, so at speed 2 a fade
    // of 0.2 seconds still lasts 0.2 seconds. At speed 0 it stands still.
    _fadeElapsed += seconds / std::max(speed, 0.001f);
    _blendWeight = Clamp01(_fadeElapsed / _fadeSeconds);
    // The result is ignored: a target that ends during the fade is held, and its end is reported
    // once it has become clip A.
    Advance(_b.time, GetClip(_b.clip), seconds);
    if (_blendWeight >= 1.0f) {
        _a = _b;
        clipIndex = _a.clip;
        _isFading = false;
        _blendWeight = 0.0f;
        // The mark belonged to the clip that was faded out, and would freeze the new one at its
        // end.
        _isFinished = false;
    }
}

void GPUAnimatorInstance::ChooseBand(float squaredDistance) {
    std::size_t band = 0;
    // With distances 10 and 25 the ends are 100 and 625: a squared distance of 400 falls into band
    // 1, and exactly 100 does too. Beyond the last end the band number equals the count of ends,
    // so lookups by band are clamped.
    while (band < _bandEnds.size() && _bandEnds[band] <= squaredDistance) {
        ++band;
    }
    if (lodUpdateRates.empty()) {
        return;
    }
    const int rate = lodUpdateRates[std::min(band, lodUpdateRates.size() - 1)];
    if (rate == _rate) {
        return;
    }
    _rate = rate;
    if (_renderer && !lodMeshes.empty()) {
        _renderer->mesh = lodMeshes[std::min(band, lodMeshes.size() - 1)];
    }
    _pushInterval = GetInterval(rate);
}

// --- To the graphics card ---

float GPUAnimatorInstance::GetPosition(int clip, float share) const {
    const ClipInfo& info = GetClip(clip);
    return (share * static_cast<float>(info.frameCount) + static_cast<float>(info.startFrame)) /
           static_cast<float>(animationData->totalFrameCount);
}

void GPUAnimatorInstance::Show(float positionA, float positionB, float weight) {
    if (_renderer) {
        // Not a colour here: the four channels carry two texture positions, the weight of the
        // second and the rig scale.
        _renderer->tint = {positionA, positionB, weight, rigScale};
    }
}

void GPUAnimatorInstance::PushToGpu() {
    // A pose from ShowPose goes first and must be tested before ShowFade, which would give its row
    // back.
    if (_isPosed || ShowFade()) {
        return;
    }
    const auto getShare = [&](const Track& track) { return track.time / GetClip(track.clip).GetSafeLength(); };
    const float a = _isBlending ? GetPosition(_blendA, _phase) : GetPosition(_a.clip, getShare(_a));
    // With one clip both positions are the same, so the weight has no effect.
    const float b = _isBlending ? GetPosition(_blendB, _phase) : _isFading ? GetPosition(_b.clip, getShare(_b)) : a;
    Show(a, b, _blendWeight);
    // Carried things can't follow two baked clips at once, so in a blend they take the heavier one
    // and in a fade the old one.
    const bool isSecond = _isBlending && _blendWeight >= 0.5f;
    const int clip = _isBlending ? clipIndex : _a.clip;
    const float time = _isBlending ? _phase * GetClip(clip).GetSafeLength() : _a.time;
    const int frames = animationData->totalFrameCount;
    PlaceAttachments(clip, time,
                     std::clamp(static_cast<int>((isSecond ? b : a) * static_cast<float>(frames)), 0, frames - 1));
}

// Rows that are blended shorten limbs which turn far. So the few near ones that change what they do are posed anew.
bool GPUAnimatorInstance::ShowFade() {
    const bool isNear = _renderer && (lodUpdateRates.empty() || _rate == lodUpdateRates.front());
    // Also the place where the row goes back once the fade is over or the character has moved
    // away; the baked rows take over in the same push.
    if (!IsChanging() || !isNear || !animationData->body) {
        if (_poseRow >= 0) {
            LivePoses::GiveBack(std::exchange(_poseRow, -1));
        }
        return false;
    }
    if (_poseRow < 0) {
        _poseRow = LivePoses::TakeRow();
    }
    // No row was to be had, so PushToGpu blends baked rows after all.
    if (_poseRow < 0) {
        return false;
    }
    const Poser pose = GetPose();
    ShowRow(pose);
    PlaceAttachments(pose);
    return true;
}

// A blend counts as changing only for its first 0.25 seconds, a fade for as long as it lasts.
bool GPUAnimatorInstance::IsChanging() const { return _isBlending ? _blendSeconds < fadeIntoBlend : _isFading; }

// Needs a bake with a body. It gives the moment that is playing: clip A alone, a settled blend
// alone, or a mix on the way from A to PoseTarget.
Poser GPUAnimatorInstance::GetPose() const {
    if (_isBlending && !IsChanging()) {
        return PoseTarget();
    }
    Poser pose(*animationData->body);
    MakePose(pose, GetMotion(_a.clip), _a.time);
    if (IsChanging()) {
        // 0.125 seconds into a new blend the share is 0.5, so the pose is halfway between the old
        // clip and the blend.
        pose.Fade(PoseTarget(), engine::SmoothStep(0, 1, _isBlending ? _blendSeconds / fadeIntoBlend : _blendWeight));
    }
    return pose;
}

// What is faded to.
Poser GPUAnimatorInstance::PoseTarget() const {
    Poser target(*animationData->body);
    if (!_isBlending) {
        MakePose(target, GetMotion(_b.clip), _b.time);
        return target;
    }
    // Copied before the first clip is posed, so both start from the same untouched Poser.
    Poser second = target;
    MakePose(target, GetMotion(_blendA), _phase * GetClip(_blendA).clipLength);
    MakePose(second, GetMotion(_blendB), _phase * GetClip(_blendB).clipLength);
    target.Fade(second, _blendWeight);
    return target;
}

void GPUAnimatorInstance::ShowRow(const Poser& pose) {
    LivePoses::Write(_poseRow, pose);
    const float position = static_cast<float>(_poseRow) / static_cast<float>(animationData->totalFrameCount);
    // The same position twice with weight 0 shows this row unmixed.
    Show(position, position, 0);
}

// From here the given pose replaces the clips until EndPose, while their times run on. It takes
// over a row that a fade already holds. When it returns false, the clips stay on show.
bool GPUAnimatorInstance::ShowPose(const Poser& poser) {
    if (_poseRow < 0) {
        _poseRow = LivePoses::TakeRow();
    }
    _isPosed = _poseRow >= 0;
    if (!_isPosed) {
        return false;
    }
    ShowRow(poser);
    PlaceAttachments(poser);
    return true;
}

void GPUAnimatorInstance::EndPose() {
    _isPosed = false;
    if (_poseRow >= 0) {
        // The exchange clears _poseRow at once, so calling EndPose again gives nothing back twice.
        LivePoses::GiveBack(std::exchange(_poseRow, -1));
        // The row may soon belong to somebody else, so the next update has to point the renderer
        // elsewhere.
        _pushTime = _pushInterval;
    }
}

static std::unordered_set<engine::ObjectId> primed; // materials
[[maybe_unused]] static const engine::Token primedGo =
    engine::Scenes::OnUnloaded.Add([](int, const std::string&) { primed.clear(); });

void PrimeCrowdMaterial(engine::Material& material, const GPUAnimationData& data) {
    static std::unordered_set<engine::ObjectId> withoutRotations, withoutBind; // bakes that were complained of
    // The values are set once for each material, by the first bake that comes with it. Characters
    // that share a material therefore have to share the bake, too.
    if (!primed.insert(material.GetId()).second) {
        return;
    }
    const bool usesBind = data.poseOnly && data.bindTexture;
    // Split rotations work only together with the bind texture, so without it both flags sent to
    // the shader are 0.
    const bool usesRotations = data.splitTextures && data.rotTexture && usesBind;
    // The insert stands last in the condition, so only bakes with this trouble are remembered, and
    // each is complained of once, however many materials use it.
    if (data.splitTextures && !usesRotations && withoutRotations.insert(data.GetId()).second) {
        GameDebug::LogError(engine::Format(
            "[GPUAnimator] '{0}' is a split bake but its rotation texture is {1}. Its bone texture holds translations "
            "only, so there is nothing to fall back to — re-bake it.",
            data.GetName(), data.rotTexture ? "unusable without a bind texture" : "missing"));
    }
    if (data.poseOnly && !data.bindTexture && withoutBind.insert(data.GetId()).second) {
        GameDebug::LogWarning(engine::Format("[GPUAnimator] '{0}' is a pose-only bake with no bind texture — it "
                                             "predates the bind-pose-in-a-texture change. Rendering falls back to the "
                                             "legacy (unskinned) path; re-bake it to restore correct skinning.",
                                             data.GetName()));
    }
    engine::ShaderValues& values = material.values;
    values.SetVector("_AnimInfo",
                     engine::Vector4{static_cast<float>(data.totalFrameCount), static_cast<float>(data.clips.size()),
                                     static_cast<float>(data.boneCount), usesBind ? 1.0f : 0.0f});
    values.SetVector("_RotInfo", engine::Vector4{0, 0, static_cast<float>(std::max(data.rotBoneCount, 1)),
                                                 usesRotations ? 1.0f : 0.0f});
    values.SetVector("_TransScale", data.transScale);
    values.SetVector("_TransBias", data.transBias);
    if (usesRotations) {
        values.SetTexture("_RotTex", data.rotTexture);
    }
    if (usesBind) {
        values.SetTexture("_BindTex", data.bindTexture);
        values.SetVector("_BindScale", data.bindScale);
        values.SetVector("_BindBias", data.bindBias);
    }
}

// --- What is carried ---

void GPUAnimatorInstance::UpgradeLegacyAttachments() {
    if (!animationData) {
        return;
    }
    for (SocketAttachment& attachment : attachments) {
        if (attachment.legacyBoneName.empty()) {
            continue;
        }
        // The colon makes "Hand" match "Rig:Hand" but not "LeftHand".
        const std::string withPrefix = ":" + attachment.legacyBoneName;
        const auto socket = std::ranges::find_if(animationData->sockets, [&](const BoneSocketData& data) {
            return data.boneName == attachment.legacyBoneName || data.boneName.ends_with(withPrefix);
        });
        if (socket != animationData->sockets.end()) {
            attachment.humanBone = socket->humanBone;
            // An emptied name marks the entry as done. One without a match keeps its name and is
            // tried again at the next call.
            attachment.legacyBoneName.clear();
        }
    }
}

// Holds one socket index for each attachment, in the same order, or -1 where the bake has no such
// bone. It has to run again whenever attachments change.
void GPUAnimatorInstance::BuildSocketCache() {
    UpgradeLegacyAttachments();
    _sockets.clear();
    if (!animationData || animationData->sockets.empty()) {
        return;
    }
    for (const SocketAttachment& attachment : attachments) {
        const auto socket = std::ranges::find(animationData->sockets, attachment.humanBone, &BoneSocketData::humanBone);
        const bool isThere = attachment.humanBone != HumanBone::None && socket != animationData->sockets.end();
        _sockets.push_back(isThere ? static_cast<int>(socket - animationData->sockets.begin()) : -1);
    }
}

void GPUAnimatorInstance::SetAttachment(HumanBone bone, engine::Ref<engine::SceneObject> object) {
    // Null becomes an empty list: what hung there is no longer moved along, but is otherwise left
    // alone.
    SetAttachment(bone, object ? std::vector{object} : std::vector<engine::Ref<engine::SceneObject>>{});
}

void GPUAnimatorInstance::SetAttachment(HumanBone bone, std::vector<engine::Ref<engine::SceneObject>> objects) {
    if (!animationData || bone == HumanBone::None || animationData->sockets.empty()) {
        return;
    }
    UpgradeLegacyAttachments();
    const auto matches = std::ranges::count(animationData->sockets, bone, &BoneSocketData::humanBone);
    // A bone that the bake has no socket for is ignored, and attachments stay as they were.
    if (matches == 0) {
        return;
    }
    if (matches > 1) {
        GameDebug::LogWarning(engine::Format("[GPUAnimatorInstance] {0} matches {1} sockets; the first one is used.",
                                             engine::ToText(bone), matches),
                              this);
    }
    SetAttachmentByHumanBone(bone, std::move(objects));
}

void GPUAnimatorInstance::SetAttachmentByHumanBone(HumanBone bone,
                                                   std::vector<engine::Ref<engine::SceneObject>> objects) {
    const auto found = std::ranges::find(attachments, bone, &SocketAttachment::humanBone);
    if (found != attachments.end()) {
        found->attachedObjects = std::move(objects);
        // BuildSocketCache upgrades old names first, and one left here would overwrite the bone
        // just asked for.
        found->legacyBoneName.clear();
    } else {
        attachments.push_back({.legacyBoneName = {}, .humanBone = bone, .attachedObjects = std::move(objects)});
    }
    BuildSocketCache();
}

// Null where the bake has none for this moment.
static const SocketKeyframe* FindKeyframe(const BoneSocketData& socket, int clip, float share, int globalFrame) {
    const auto getFrame = [](const std::vector<SocketKeyframe>& frames, int frame) {
        return &frames[static_cast<std::size_t>(std::clamp(frame, 0, static_cast<int>(frames.size()) - 1))];
    };
    // Frames of the clip itself go first, found by share: with 20 of them 0.5 gives frame 10, and
    // 1 would give 20, clamped to 19. The older list spans the whole bake and is read by global
    // frame.
    for (const SocketClipFrames& clipFrames : socket.clipFrames) {
        if (clipFrames.clipIndex == clip && !clipFrames.frames.empty()) {
            return getFrame(clipFrames.frames,
                            engine::FloorToInt(share * static_cast<float>(clipFrames.frames.size())));
        }
    }
    return socket.legacyFrames.empty() ? nullptr : getFrame(socket.legacyFrames, globalFrame);
}

void GPUAnimatorInstance::PlaceAttachments(int clip, float time, int globalFrame) {
    if (attachments.empty() || animationData->sockets.empty()) {
        return;
    }
    // Notices entries added to or removed from the public list, but not a bone that was changed in
    // place.
    if (_sockets.size() != attachments.size()) {
        BuildSocketCache();
    }
    for (std::size_t i = 0; i < attachments.size(); ++i) {
        const auto isShown = [](const engine::Ref<engine::SceneObject>& object) {
            return object && object->IsActive();
        };
        // Nothing visible hangs here, so the lookup is spared. One active object is enough for the
        // whole list to be moved.
        if (_sockets[i] < 0 || std::ranges::none_of(attachments[i].attachedObjects, isShown)) {
            continue;
        }
        const BoneSocketData& socket = animationData->sockets[static_cast<std::size_t>(_sockets[i])];
        const SocketKeyframe* key = FindKeyframe(socket, clip, time / GetClip(clip).GetSafeLength(), globalFrame);
        if (key) {
            Place(attachments[i], *key);
        }
    }
}

// Reads the sockets from the pose itself, so neither the socket cache nor baked keyframes are
// needed.
void GPUAnimatorInstance::PlaceAttachments(const Poser& pose) {
    for (const SocketAttachment& attachment : attachments) {
        Place(attachment, GetSocket(pose, attachment.humanBone));
    }
}

void GPUAnimatorInstance::PlaceCarried() { PlaceAttachments(GetPose()); }

void GPUAnimatorInstance::Place(const SocketAttachment& attachment, const SocketKeyframe& key) const {
    // The key is relative to the character, so its place and turn are applied first and the result
    // is in world space.
    const engine::Vector3 position = GetObject().TransformPoint(key.localPosition);
    const engine::Quaternion rotation = GetObject().GetRotation() * key.localRotation;
    for (const engine::Ref<engine::SceneObject>& object : attachment.attachedObjects) {
        if (object) {
            object->SetPose(position, rotation);
        }
    }
}

// --- Crowds that nobody else moves ---

COMPONENT_CODE(GPUACrowdDriver)

void GPUACrowdDriver::Rebuild() {
    // A snapshot: instances added below this object later are not driven until the next Rebuild.
    _instances = GetObject().GetComponentsInChildren<GPUAnimatorInstance>(includeInactive);
}

void GPUACrowdDriver::EachFrame() {
    std::erase(_instances, nullptr);
    for (const engine::Ref<GPUAnimatorInstance>& instance : _instances) {
        if (instance && instance->IsActiveAndEnabled()) {
            // Stepping the graph first lets a clip that it starts be shown by the update right
            // after, in the same frame.
            instance->TickAnimator();
            // Squared distances are never negative, so -1 lies before every band end and always
            // gives the nearest band.
            instance->UpdateAnimation(engine::Time::GetDelta() * timeScale, -1);
        }
    }
}

} // namespace people
