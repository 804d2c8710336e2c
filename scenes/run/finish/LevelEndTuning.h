#pragma once

namespace engine {
class Templates;
}
namespace game {
struct FinishHitFeedbackTuning;
struct MultiplierFeedbackTuning;
}  // namespace game

namespace scenes {

const game::FinishHitFeedbackTuning& FinishHitTuning();
const game::MultiplierFeedbackTuning& MultiplierTuning();

void AddLevelEndEffects(engine::Templates& list);  // the effects for both tunings

}  // namespace scenes
