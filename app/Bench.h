#pragma once
#include <functional>
#include <string>

namespace app {

// Measures a part of a driven run: frame times up to the first OpenGL call and where they go, beside a fixed piece of
// work that tells how fast the machine is at the moment. Prints a table. The largest counts are the states
// "bench.drawcalls", "bench.triangles" and "bench.allocations" from then on.
void Bench(const std::string& title, int frames, const std::function<void()>& runFrame);

}  // namespace app
