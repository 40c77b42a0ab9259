#pragma once
// For whoever judges how the game sounds: tools/judge-sound.
//
//   "sound.tour"          somebody drives the bus by the clock: starts, idles, pulls away, keeps its speed, sounds the
//                         horn, indicates, brakes, opens and closes the door, and stops the engine. He says when.
//   "sound.save FOLDER"   writes every sound that a program made as a WAV file, or the one whose path follows

namespace devtools {

void AddSoundCommands();

} // namespace devtools
