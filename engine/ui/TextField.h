#pragma once
#include "base/Event.h"
#include "engine/ui/Rect.h"
#include "engine/ui/TextBlock.h"

namespace engine {

// A line of text that the player can edit. A tap on it shows the keyboard. Editing ends with a tap elsewhere, the
// return key, the back key, and when the player closes the keyboard or leaves the game. Tags are shown as plain text.
class TextField : public Element {
 public:
  const std::string& Text() const { return text_; }
  void SetText(const std::string& text);
  void SetHint(const std::string& hint);  // shown while the field is empty
  void SetStyle(const TextStyle& style, base::Color color);
  void SetLongest(int letters) { longest_ = letters; }
  base::Event<> Began;               // the player begins to write
  base::Event<std::string> Changed;  // the player has changed the text
  base::Event<std::string> Ended;    // editing has ended, also when the field was hidden

  bool IsWriting() const { return writing_; }
  void SetWriting(bool writing);

  bool TakesTouches() const override { return true; }
  bool IsControl() const override { return true; }
  void OnPress(base::Vec2) override { pressed_ = true; }
  void OnRelease(base::Vec2 point, bool inside) override;
  void OnTouchCancelled() override { pressed_ = false; }
  std::string SeenText() const override { return text_.empty() ? hint_ : text_; }

 private:
  void OnCreated() override;
  void OnFrame() override;
  void HearBackKey();
  void OnDisabled() override { SetWriting(false); }
  void OnPause(bool isPaused) override {
    if (isPaused) SetWriting(false);
  }
  void Write(const std::string& typed);
  bool Paints() const override { return true; }
  void Paint(Brush& brush, base::Vec2 size) override;

  std::string text_, hint_;
  // Everything that the player has typed, including letters that do not fit or that no font has. A phone's keyboard
  // remembers them, and deletes them one by one before it replaces a word or a syllable.
  std::string written_;
  TextBlock block_;
  TextStyle style_{.size = 44, .smallestSize = 22, .align = {0, 0.5f}};
  base::Color color_ = base::Color::Hex("2A1B5E");
  int longest_ = 100;
  bool writing_ = false, pressed_ = false;
};

}  // namespace engine
