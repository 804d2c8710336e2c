#pragma once
#include <string>

// Plays random games with two phones, two accounts, rows of an earlier release, a bad network, bad disks, kills, and a
// server that is restored from a backup. Everything that was shown as saved, or was being saved just before a kill,
// must exist in the end. Each change adds a name to the purse, and real conflicts are merged, so no name may ever
// disappear.
//
// Plays one game of `length` steps for each seed. Returns an empty text on success, else the fault and the fewest steps
// that reproduce it.
std::string PlayStorageGames(int firstSeed, int games, int length);
