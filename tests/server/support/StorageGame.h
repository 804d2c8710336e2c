#pragma once
#include <string>

// Two phones, two accounts, rows of an earlier release, a bad network, bad disks, kills and a server from a backup, at
// random. Whatever a player was shown as saved, or wanted to save just before a kill, must be there in the end: each
// change adds a name to the purse, and copies that really conflict are merged, so nothing may ever vanish.
//
// Each seed is a game of its own, of so many steps. Empty when all went well, else what went wrong, and the fewest
// steps that lead there.
std::string PlayStorageGames(int firstSeed, int games, int length);
