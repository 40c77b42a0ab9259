#pragma once
// LayerBasedCollisionAndScrapeAudioSystem: what is heard when the bus runs into something, and while it slides along
// it. The first rule that fits the other collider's tag or layer says how.

#include "engine/audio/AudioSource.h"
#include "engine/physics/Physics.h"

#include <vector>

namespace vehicle {

struct CollisionAudioRule {
    std::vector<std::string> targetTags;
    engine::LayerMask targetLayers = 0;

    std::vector<engine::Ref<engine::AudioClip>> impactClips; // one of them is picked each time
    float impactTriggerThreshold = 1.5f;                     // m/s, or N s with useImpulseForImpact
    float minImpactForce = 1.5f;
    float maxImpactForce = 20.0f;
    float minImpactVolume = 0.1f;
    float maxImpactVolume = 1.0f;

    engine::Ref<engine::AudioClip> scrapeLoopClip; // none: nothing to hear of it
    float scrapeTriggerThreshold = 0.75f;          // m/s along the surface
    float minScrapeSpeed = 0.75f;
    float maxScrapeSpeed = 12.0f;
    float minScrapeVolume = 0.05f;
    float maxScrapeVolume = 0.8f;

    engine::Vector2 impactPitchRange{0.95f, 1.05f};
    engine::Vector2 scrapePitchRange{0.95f, 1.05f};
    float volumeMultiplier = 1.0f;

    RECORD(CollisionAudioRule, targetTags, targetLayers, impactClips, impactTriggerThreshold, minImpactForce,
           maxImpactForce, minImpactVolume, maxImpactVolume, scrapeLoopClip, scrapeTriggerThreshold, minScrapeSpeed,
           maxScrapeSpeed, minScrapeVolume, maxScrapeVolume, impactPitchRange, scrapePitchRange, volumeMultiplier)

    bool Fits(const engine::SceneObject& other) const;
    float GetImpactVolume(float strength) const;
    float GetScrapeVolume(float speed) const;
};

class LayerBasedCollisionAndScrapeAudioSystem : public engine::Component {
    COMPONENT(LayerBasedCollisionAndScrapeAudioSystem, Component)

public:
    engine::Ref<engine::AudioSource> impactSource; // the first on the same object when it isn't set
    engine::Ref<engine::AudioSource> scrapeSource; // the second
    std::vector<CollisionAudioRule> rules;
    float impactCooldown = 0.08f; // seconds
    float globalImpactVolumeMultiplier = 1.0f;
    float globalScrapeVolumeMultiplier = 1.0f;
    bool useImpulseForImpact = false; // in place of the speed
    bool modifyImpactPitch = false;
    bool modifyScrapePitch = false;

    FIELDS(impactSource, scrapeSource, rules, impactCooldown, globalImpactVolumeMultiplier,
           globalScrapeVolumeMultiplier, useImpulseForImpact, modifyImpactPitch, modifyScrapePitch)

    void HandleOnCollisionEnter(const engine::Contact& collision);
    void HandleOnCollisionStay(const engine::Contact& collision);
    void HandleOnCollisionExit(const engine::Contact& collision);

private:
    void WhenStarted();
    void EachLateFrame();
    const CollisionAudioRule* FindRule(const engine::Contact& collision) const;
    void PlayImpact(const engine::Contact& collision);
    void Scrape(const engine::Contact& collision);

    double _lastImpactTime = -999.0;
    engine::Ref<engine::Collider> _activeScrapeCollider;
    double _lastScrapeTime = -999.0;
    float _scrapeVolume = 0.0f; // on the way to which the source is
};

} // namespace vehicle
