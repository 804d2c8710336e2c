#pragma once

namespace game {

// The letters that are found in levels.
class LetterCollectionController {
 public:
  static void CommitPendingLetter() {}
};

}  // namespace game
