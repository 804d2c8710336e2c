#pragma once

namespace engine {
class Templates;
}
namespace game {
struct PlatformShape;
}

namespace scenes {

// "Segment safe", "Segment fail" and "Segment finish": set the angle of the copy's PlatformMesh before its first frame.
void AddSegmentTemplates(engine::Templates& list);

const game::PlatformShape& SmoothShape();
const game::PlatformShape& StuddedShape();  // of danger segments

}  // namespace scenes
