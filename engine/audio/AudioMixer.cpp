/*
 * Keeps the tree of volume groups and works out how loud and how clear a sound in it may be.
 * Groups, presets and parameters live in maps as long as the program; a group asks its parent in
 * turn, so a gain is the product of the path up to the root. UsePreset sets a goal for the groups
 * that exist by then, and Update glides them there on one shared clock. A parameter's override
 * stands in for the gliding volume until it is cleared.
 */
#include "engine/audio/AudioMixer.h"

#include "engine/core/Log.h"
#include "engine/maths/Maths.h"

#include <cmath>
#include <map>
#include <memory>

namespace engine {

namespace {

std::map<std::string, std::unique_ptr<AudioGroup>, std::less<>> groups;
std::map<std::string, std::vector<AudioMixer::Level>, std::less<>> presets;
std::map<std::string, std::string, std::less<>> parameters; // name -> group
double transitionTime = 0.0;
double transitionLength = 0.0;

// -20 dB gives 0.1. From -80 dB down it is true silence, and ToDecibels turns gains up to 1e-4
// back into -80, so that no logarithm of 0 is taken.
float ToGain(float decibels) { return decibels <= -80.0f ? 0.0f : std::pow(10.0f, decibels / 20.0f); }
float ToDecibels(float gain) { return gain <= 1e-4f ? -80.0f : 20.0f * std::log10(gain); }

AudioGroup* FindParameter(std::string_view name) {
    const auto parameter = parameters.find(name);
    return parameter == parameters.end() ? nullptr : &AudioGroup::Get(parameter->second);
}

} // namespace

AudioGroup& AudioGroup::Get(std::string_view path) {
    const auto known = groups.find(path);
    if (known != groups.end()) {
        return *known->second;
    }
    // "Master/Bus" asks for "Master" first, which has no slash and becomes a root. So a parent
    // exists before its child, and _parent stays valid, as the map holds groups by pointer and
    // nothing here erases one.
    const std::size_t slash = path.rfind('/');
    AudioGroup* parent = slash == std::string_view::npos ? nullptr : &Get(path.substr(0, slash));
    std::unique_ptr<AudioGroup> group(new AudioGroup);
    group->_path = path;
    group->_parent = parent;
    return *groups.emplace(std::string(path), std::move(group)).first->second;
}

void AudioGroup::SetVolume(float volume) { _volume = Clamp01(volume); }
bool AudioGroup::IsPaused() const { return _isPaused || (_parent && _parent->IsPaused()); }

float AudioGroup::GetGain() const {
    return _volume * _override.value_or(_shown.volume) * (_parent ? _parent->GetGain() : 1.0f);
}

float AudioGroup::GetHighs() const { return _shown.highs * (_parent ? _parent->GetHighs() : 1.0f); }

void AudioMixer::AddPreset(std::string name, std::vector<Level> levels) {
    presets[std::move(name)] = std::move(levels);
}
void AudioMixer::UsePreset(std::string_view name, float seconds) {
    const auto preset = presets.find(name);
    if (preset == presets.end()) {
        Log::Warning("There is no set of volumes named \"" + std::string(name) + "\".");
        return;
    }
    // Makes the named groups first, or the loop below would pass over those that don't exist yet.
    for (const Level& level : preset->second) {
        AudioGroup::Get(level.group);
    }
    for (const auto& [path, group] : groups) {
        // Starts from what is heard now, so that a change in mid-glide doesn't jump.
        group->_from = group->_shown;
        group->_wanted = {};
        for (const Level& level : preset->second) {
            if (level.group == path) {
                group->_wanted = {level.volume, level.highs};
            }
        }
    }
    transitionTime = 0.0;
    transitionLength = seconds;
    Update(0.0);
}

void AudioMixer::Update(double seconds) {
    transitionTime += seconds;
    // A length of 0 counts as done and isn't divided by. Half a second into a glide of 2 s the
    // share is 0.25: on the way from 1 to 0.2 the volume stands at 0.8.
    const float share =
        transitionTime >= transitionLength ? 1.0f : static_cast<float>(transitionTime / transitionLength);
    for (const auto& [path, group] : groups) {
        group->_shown.volume = Lerp(group->_from.volume, group->_wanted.volume, share);
        group->_shown.highs = Lerp(group->_from.highs, group->_wanted.highs, share);
    }
}

void AudioMixer::Reset() {
    for (const auto& [path, group] : groups) {
        group->_volume = 1.0f;
        // With both ends alike, a glide still running changes nothing more. The groups themselves
        // stay, as others may hold references to them.
        group->_shown = group->_from = group->_wanted = {};
        group->_override.reset();
        group->_isPaused = false;
    }
}

void AudioMixer::AddParameter(std::string name, std::string group) { parameters[std::move(name)] = std::move(group); }

bool AudioMixer::SetParameter(std::string_view name, float decibels) {
    AudioGroup* group = FindParameter(name);
    if (group) {
        group->_override = ToGain(decibels);
    }
    return group != nullptr;
}

bool AudioMixer::ClearParameter(std::string_view name) {
    AudioGroup* group = FindParameter(name);
    if (group) {
        group->_override.reset();
    }
    return group != nullptr;
}

bool AudioMixer::TryGetParameter(std::string_view name, float& decibels) {
    const AudioGroup* group = FindParameter(name);
    if (group) {
        // Leaves out the groups above and what SetVolume has set.
        decibels = ToDecibels(group->_override.value_or(group->_shown.volume));
    }
    return group != nullptr;
}

} // namespace engine
