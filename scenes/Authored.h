#pragma once

// Everything that an author placed by hand: scenes, and templates of objects that are copied. Each file of this folder
// adds its own in one function; the lists are in Authored.cpp.
namespace scenes {

void AddAll();  // once, before the first scene is loaded

}  // namespace scenes
