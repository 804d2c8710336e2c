#pragma once
#include <functional>
#include <string>

namespace app {

// Measures a part of a driven run and prints a row for the table in docs/speed.md: the main thread's work per frame
// without OpenGL, what is drawn, and the work of all cores for drawing one frame. A fixed calculation before and after
// shows the speed of the machine.
//
// Calls `runFrame` for each frame until it returns false. Scripts can then query the states "bench.drawcalls" and
// "bench.triangles", the highest numbers in a frame, and "bench.allocating", the percentage of frames that allocated
// heap memory.
void Bench(const std::string& title, const std::function<bool()>& runFrame);

}  // namespace app
