#pragma once
#include <functional>
#include <vector>

#include "engine/scene/Template.h"
#include "game/common/Game.h"
#include "game/home/leaderboard/LeaderboardClimb.h"

namespace game {
class LeaderboardListItemView;
struct DynamicLeaderboardSettingsModel;

// A long list with few rows. It scrolls by moving its own area. A row that leaves at one end returns at the other with
// the next place.
class DynamicLeaderboardContentView : public Component {
 public:
  // ---- set in the scene ----
  Template listItemTemplate;  // has a LeaderboardListItemView
  int itemCount = 7;
  float spacing = 0;                                          // between rows
  const DynamicLeaderboardSettingsModel* settings = nullptr;  // durations and curves
  std::function<LeaderboardListItemModel(int index)> ListItemModelCallback;

  void Initialize();      // works once
  void ResetToDefault();  // returns to the first rows
  int ItemCount() const { return itemCount; }
  int TopItemPosition() const { return position_ - itemCount; }
  int BottomItemPosition() const { return position_; }  // one past the lowest row
  LeaderboardListItemModel GetListItemModelFor(int index) const;

  // Both routines end when the rows have arrived. Start or await them.
  Routine MoveUpPlaces(int places, float duration, std::function<void(int places)> passed);
  Routine MakeRoomForPlayerPosition(Vec2 position);  // `position`: on the canvas

  void AddToTop();     // moves the lowest row to the top
  void AddToBottom();  // moves the highest row to the bottom

 private:
  void OnStart() override { Initialize(); }
  void OnFrame() override;
  struct Row {
    Ref<LeaderboardListItemView> view;
    int index = 0;
  };
  static float HeightOf(const Row& row);
  void ShowAt(Row& row, float y, int index);
  float Pitch() const { return listItemHeight_ + spacing; }

  Ref<Rect> area_;
  std::vector<Row> items_;  // the highest first
  Vec2 startAnchoredPos_;
  float lastFrameY_ = 0, deltaY_ = 0, listItemHeight_ = 0;
  int position_ = 0;
  bool initialized_ = false;
};

}  // namespace game
