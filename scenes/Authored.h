#pragma once

// All authored scenes, and templates of objects that are copied. Each file of this folder adds its own in one function;
// the lists are in Authored.cpp.
namespace scenes {

void AddAll();  // call it once, before the first scene is loaded

}  // namespace scenes
