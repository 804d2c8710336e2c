#pragma once

namespace engine {
class Rect;
class Templates;
}  // namespace engine

namespace scenes {

void AddIslandPanels(engine::Rect& panels);  // adds all panels below
void AddIslandPanelTemplates(engine::Templates& templates);
void AddIslandEffects(engine::Templates& templates);  // "SegmentUpgrade", "TowerCompleted"

void AddBasePanel(engine::Rect& panels);
void AddAttackPanel(engine::Rect& panels);
void AddStealPanel(engine::Rect& panels);  // also the panels that offer a video to save a failed fight (VideoOffer)
void AddTimelinePanel(engine::Rect& panels);
void AddSagaPanel(engine::Rect& panels);

}  // namespace scenes
