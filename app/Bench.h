#pragma once
#include <functional>
#include <string>

namespace app {

// Measures a part of a driven run and prints a row of the table in docs/speed.md: how long the main thread works for a
// frame without OpenGL, what it draws, and how long all cores together draw a picture. A fixed piece of work, done
// before and after, tells how fast the machine is.
//
// From then on there are the states "bench.drawcalls" and "bench.triangles", the largest ones, and "bench.allocating",
// the percentage of frames that took memory from the heap. `runFrame` returns false with the last one.
void Bench(const std::string& title, const std::function<bool()>& runFrame);

}  // namespace app
