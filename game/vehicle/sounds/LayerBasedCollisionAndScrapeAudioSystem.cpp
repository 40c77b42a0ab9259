/*
 * Plays a single sound for an impact and a loop for scraping, by the first rule that fits the
 * object touched. An entering contact may do both; one that stays only feeds the scrape. Scrape
 * notes the time and the wanted volume, and EachLateFrame moves the source towards it and stops it
 * when contacts cease. The two halves meet in _scrapeVolume and _lastScrapeTime.
 */
#include "game/vehicle/sounds/LayerBasedCollisionAndScrapeAudioSystem.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/physics/Body.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace vehicle {

COMPONENT_CODE(LayerBasedCollisionAndScrapeAudioSystem)

// --- CollisionAudioRule ---

bool CollisionAudioRule::Fits(const SceneObject& other) const {
    // One match is enough, by tag or by layer. targetLayers has a bit for each layer: layer 3 fits
    // when the bit worth 8 is set.
    return (!other.GetTag().empty() && std::ranges::count(targetTags, other.GetTag()) > 0) ||
           (targetLayers >> other.GetLayer() & 1u);
}

static float Follow(float value, float least, float most, float quietest, float loudest) {
    // An empty or reversed range gives the loudest value instead of dividing by zero. From 2 to
    // 10, a value of 6 lies halfway between quietest and loudest.
    return least >= most ? loudest : Lerp(quietest, loudest, InverseLerp(least, most, value));
}

float CollisionAudioRule::GetImpactVolume(float strength) const {
    return volumeMultiplier * Follow(strength, minImpactForce, maxImpactForce, minImpactVolume, maxImpactVolume);
}

float CollisionAudioRule::GetScrapeVolume(float speed) const {
    return volumeMultiplier * Follow(speed, minScrapeSpeed, maxScrapeSpeed, minScrapeVolume, maxScrapeVolume);
}

// --- LayerBasedCollisionAndScrapeAudioSystem ---

void LayerBasedCollisionAndScrapeAudioSystem::WhenStarted() {
    // Sources that weren't assigned are taken by their order on the object: the first for impacts,
    // the second for scraping.
    const std::vector<Ref<AudioSource>> sources = GetObject().GetComponents<AudioSource>();
    if (!impactSource && !sources.empty()) {
        impactSource = sources[0];
    }
    if (!scrapeSource && sources.size() > 1) {
        scrapeSource = sources[1];
    }
    for (const auto& [source, name] : {std::pair(impactSource, "impact"), std::pair(scrapeSource, "scrape")}) {
        if (!source) {
            Log::Error("[CollisionAudio] " + GetObject().GetName() + " has no " + name + " source.");
        }
    }
    if (scrapeSource) {
        scrapeSource->loops = true;
    }
}

const CollisionAudioRule* LayerBasedCollisionAndScrapeAudioSystem::FindRule(const Contact& collision) const {
    // The order of the rules matters: a broad one placed early hides those after it. The collider
    // is used unchecked, so callers test it first.
    const auto found = std::ranges::find_if(rules, [&other = collision.otherCollider->GetObject()](
                                                       const CollisionAudioRule& rule) { return rule.Fits(other); });
    return found == rules.end() ? nullptr : &*found;
}

void LayerBasedCollisionAndScrapeAudioSystem::HandleOnCollisionEnter(const Contact& collision) {
    PlayImpact(collision);
    Scrape(collision);
}

void LayerBasedCollisionAndScrapeAudioSystem::HandleOnCollisionStay(const Contact& collision) { Scrape(collision); }

void LayerBasedCollisionAndScrapeAudioSystem::HandleOnCollisionExit(const Contact& collision) {
    // Another contact may end while this one still scrapes, so only the collider heard last can
    // silence the loop. EachLateFrame does the fading.
    if (collision.otherCollider == _activeScrapeCollider) {
        _scrapeVolume = 0.0f;
    }
}

void LayerBasedCollisionAndScrapeAudioSystem::PlayImpact(const Contact& collision) {
    if (!impactSource || !collision.otherCollider || Time::GetNow() - _lastImpactTime < impactCooldown) {
        return;
    }
    // Impulse and speed are different quantities, so the thresholds and force range of the rules
    // have to suit this switch.
    const float strength = useImpulseForImpact ? collision.impulse.Length() : collision.relativeVelocity.Length();
    const CollisionAudioRule* rule = FindRule(collision);
    if (!rule || strength < rule->impactTriggerThreshold || rule->impactClips.empty()) {
        return;
    }
    Random& random = Random::Shared();
    const auto choice = static_cast<std::size_t>(random.Range(0, static_cast<int>(rule->impactClips.size())));
    if (modifyImpactPitch) {
        impactSource->pitch = random.Range(rule->impactPitchRange.x, rule->impactPitchRange.y);
    }
    impactSource->volume = Clamp01(rule->GetImpactVolume(strength) * globalImpactVolumeMultiplier);
    impactSource->PlayOneShot(rule->impactClips[choice]);
    // Only an impact that was played starts the cooldown; one too weak or without a rule doesn't
    // hold back the next.
    _lastImpactTime = Time::GetNow();
}

static float GetSlidingSpeed(const Contact& collision) {
    if (collision.points.empty()) {
        return 0.0f;
    }
    const Vector3 normal = collision.points.front().normal;
    // Takes away the part of the velocity that runs along the normal. With (3, -4, 0) against a
    // normal of (0, 1, 0), the -4 goes and a sliding speed of 3 is left. A straight hit gives 0.
    // Only the normal of the first point counts.
    return (collision.relativeVelocity - normal * Dot(collision.relativeVelocity, normal)).Length();
}

void LayerBasedCollisionAndScrapeAudioSystem::Scrape(const Contact& collision) {
    const CollisionAudioRule* rule = scrapeSource && collision.otherCollider ? FindRule(collision) : nullptr;
    const float speed = GetSlidingSpeed(collision);
    if (!rule || !rule->scrapeLoopClip || speed < rule->scrapeTriggerThreshold) {
        return;
    }
    // Noted before the early return below, as a loop that already plays must also be kept alive by
    // each new contact.
    _lastScrapeTime = Time::GetNow();
    _activeScrapeCollider = collision.otherCollider;
    _scrapeVolume = Clamp01(rule->GetScrapeVolume(speed) * globalScrapeVolumeMultiplier);
    // The same clip runs on without a restart, and keeps the pitch it drew when it began.
    if (scrapeSource->IsPlaying() && scrapeSource->clip == rule->scrapeLoopClip) {
        return;
    }
    if (modifyScrapePitch) {
        scrapeSource->pitch = Random::Shared().Range(rule->scrapePitchRange.x, rule->scrapePitchRange.y);
    }
    scrapeSource->clip = rule->scrapeLoopClip;
    // Begins silent; EachLateFrame brings it up, which avoids a click.
    scrapeSource->volume = 0.0f;
    scrapeSource->Play();
}

// Contacts come with the steps of physics, of which a quick frame has none.
void LayerBasedCollisionAndScrapeAudioSystem::EachLateFrame() {
    constexpr double longestGap = 0.06; // seconds
    constexpr float fade = 0.03f;
    if (!scrapeSource || !scrapeSource->IsPlaying()) {
        return;
    }
    // A gap of up to 0.06 seconds between contacts counts as the same scrape, so the loop doesn't
    // flutter.
    const float wanted = Time::GetNow() - _lastScrapeTime > longestGap ? 0.0f : _scrapeVolume;
    // The exponential makes the fade independent of the frame rate: after 0.03 seconds about 63
    // percent of the difference is gone, in one frame or in several.
    scrapeSource->volume += (wanted - scrapeSource->volume) * (1.0f - std::exp(-Time::GetDelta() / fade));
    // Such a fade only comes near zero, so it is cut off at a volume too low to notice.
    if (wanted == 0.0f && scrapeSource->volume < 0.003f) {
        scrapeSource->Stop();
        _activeScrapeCollider = {};
    }
}

} // namespace vehicle
