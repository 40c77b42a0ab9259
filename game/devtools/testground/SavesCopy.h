#pragma once
// PlayInCopyOfSaves: from now on the game plays with a copy of what the player has, until it ends. Whatever is bought,
// granted or spoilt there never reaches his own files, also when the game is killed; the next call makes the copy anew.
// His cloud folder is left out as well. Pictures that are taken meanwhile lie with his own.
//
// There is no way back within the same run, as much of what the game keeps in memory comes from the copy.

namespace devtools {

// Throws when the copy can't be made; the game then goes on with the player's own. No scene may be using records.
void PlayInCopyOfSaves();

} // namespace devtools
