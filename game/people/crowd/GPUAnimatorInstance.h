#pragma once
// GPUAnimatorInstance: plays the clips of one character of a crowd. Its mesh is posed by the crowd's shader, to which
// this gives four numbers; so all characters of one shape are drawn at once.
//
// It plays one clip, fades over to a second one, or blends two that run in step. Which clip it is to be is usually
// chosen by the GPUAnimator on the same object. Whoever owns the character calls UpdateAnimation each frame; the
// farther away, the less often the picture changes, while the clips' time goes on.

#include "engine/core/Event.h"
#include "engine/render/MeshRenderer.h"
#include "game/people/crowd/GPUAnimationData.h"

#include <array>

namespace people {

class GPUAnimator;
class Poser;

// Things that a character carries: they follow a baked bone.
struct SocketAttachment {
    std::string legacyBoneName; // how older characters name the bone
    HumanBone humanBone = HumanBone::None;
    std::vector<engine::Ref<engine::SceneObject>> attachedObjects;

    RECORD(SocketAttachment, legacyBoneName, humanBone, attachedObjects)
};

class GPUAnimatorInstance : public engine::Component {
    COMPONENT(GPUAnimatorInstance, Component)

public:
    static constexpr bool isOnePerObject = true;

    engine::Ref<GPUAnimationData> animationData;
    bool playAutomatically = true;
    int clipIndex = 0;
    float speed = 1.0f;      // times the clips' own
    float rigScale = 1.0f;   // size, for bakes of poses only
    float timeOffset = 0.0f; // 0..1 of the clip, where it begins after a start
    std::vector<SocketAttachment> attachments;
    // Bands: metres at which they end, and for each, with one more for what lies beyond, how often a second the picture
    // changes and which mesh is drawn. Without meshes the renderer keeps its own.
    std::vector<float> lodDistances{10, 25, 50};
    std::vector<std::shared_ptr<engine::Mesh>> lodMeshes;
    std::vector<int> lodUpdateRates{24, 12, 6, 3};

    FIELDS(animationData, playAutomatically, clipIndex, speed, rigScale, timeOffset, attachments, lodDistances,
           lodMeshes, lodUpdateRates)

    engine::Event<int> OnPlay; // clip
    engine::Event<> OnStop;
    engine::Event<int> OnClipFinished; // once, for a clip that doesn't loop

    // --- Playing. Unknown names do nothing, indices are held within the table. ---

    void Play() { Play(clipIndex); }
    void Play(int clip);
    void Play(std::string_view clipName);
    void PlayWithTransition(int clip, float seconds);
    void PlayWithTransition(std::string_view clipName, float seconds);
    // Both clips run in step; a weight of 1 is only the second. Keeps the step when it is called again.
    void SetBlend(int clipA, int clipB, float weight);
    void SetBlend(std::string_view clipA, std::string_view clipB, float weight);
    void Stop();
    void SetTimeOffset(float share);

    bool IsPlaying() const;
    bool CurrentClipLoops() const;
    float GetNormalizedTime() const; // 0..1; 1 when a clip that doesn't loop has ended
    float GetLodUpdateInterval() const { return _pushInterval; }

    void TickAnimator();
    // The squared distance to the viewer; below 0 is near.
    void UpdateAnimation(float deltaTime, float squaredDistance);

    // Shows a pose that was made for this very moment, until the next one or EndPose. False when too many do that.
    bool ShowPose(const Poser& poser);
    void EndPose();
    bool HasPose() const { return _isPosed; }
    Poser GetPose() const; // in which the clips are now

    // --- What is carried ---

    // Without an object the bone carries nothing.
    void SetAttachment(HumanBone bone, engine::Ref<engine::SceneObject> object);
    void SetAttachment(HumanBone bone, std::vector<engine::Ref<engine::SceneObject>> objects);
    // At once, before something is shown that wasn't: what nobody sees isn't moved along.
    void PlaceCarried();
    void SetAttachmentByHumanBone(HumanBone bone, std::vector<engine::Ref<engine::SceneObject>> objects);

private:
    // A clip with the time that it has reached.
    struct Track {
        int clip = 0;
        float time = 0.0f; // seconds
    };

    void WhenCreated();
    void WhenDisabled();

    bool HasClips() const;
    int ClampClip(int clip) const;
    const ClipInfo& GetClip(int clip) const;
    void BeginPlaying(int clip);

    void AdvanceTimes(float seconds);
    void AdvanceClipA(float seconds);
    void AdvanceFade(float seconds);
    void ChooseBand(float squaredDistance);
    void PushToGpu();
    float GetPosition(int clip, float share) const;
    void Show(float positionA, float positionB, float weight);
    bool ShowFade();
    bool IsChanging() const; // from one clip to the next
    Poser PoseTarget() const;
    void ShowRow(const Poser& pose);

    void UpgradeLegacyAttachments();
    void BuildSocketCache();
    void PlaceAttachments(int clip, float time, int globalFrame);
    void PlaceAttachments(const Poser& pose);
    void Place(const SocketAttachment& attachment, const SocketKeyframe& key) const;

    Track _a;
    Track _b;                // faded in
    bool _isStarted = false; // the time offset has been applied
    float _blendWeight = 0.0f;
    float _fadeSeconds = 0.0f;
    float _fadeElapsed = 0.0f;
    bool _isFading = false;
    // Blend mode: two clips at one phase.
    bool _isBlending = false;
    int _blendA = 0;
    int _blendB = 0;
    float _phase = 0.0f;
    float _blendSeconds = 0.0f; // since it began
    bool _isFinished = false;
    bool _isStopped = false;
    bool _canUpdate = false;
    float _pushTime = 0.0f;
    float _pushInterval = 0.0f;   // seconds
    int _rate = -1;               // of the band; none yet
    int _poseRow = -1;            // of the texture, while a pose of its own is shown
    bool _isPosed = false;        // by ShowPose
    std::vector<int> _sockets;    // for each attachment, or -1
    std::vector<float> _bandEnds; // squared
    engine::Ref<engine::MeshRenderer> _renderer;
    engine::Ref<GPUAnimator> _animator;
};

// Gives a material what the shader has to know of the bake that it is drawn with; once for each material and scene.
void PrimeCrowdMaterial(engine::Material& material, const GPUAnimationData& data);

// Ticks all characters below its object, for crowds that nobody else moves.
class GPUACrowdDriver : public engine::Component {
    COMPONENT(GPUACrowdDriver, Component)

public:
    static constexpr bool isOnePerObject = true;

    bool includeInactive = false;
    float timeScale = 1.0f; // 0 freezes the crowd
    FIELDS(includeInactive, timeScale)

    int GetCount() const { return static_cast<int>(_instances.size()); }
    void Rebuild();

private:
    void WhenEnabled() { Rebuild(); }
    void WhenChildrenChanged() { Rebuild(); }
    void EachFrame();

    std::vector<engine::Ref<GPUAnimatorInstance>> _instances;
};

} // namespace people
