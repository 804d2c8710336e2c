#pragma once
#include <string>

#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Moulded.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Slider.h"

// Building blocks for screens. Each builder adds an object to a parent and returns its main part:
//
//   kit::AddButton(panel, "Play", Layout::Bottom({470, 150}, 60), Hue::Mango, "PLAY").Clicked.Add(this, &Menu::Play);
//
// Standard heights: play button 184, main button 150, button in a row 104 to 118, price 76 to 118, round 108 to 132.
namespace kit {
using engine::Hue;
using engine::Layout;

// ---- text ----

// White with an outline, for pictures and coloured areas.
engine::TextStyle Title(float size, const Hue& hue = Hue::Grape);
engine::TextStyle Outlined(float size, const char* outline, const char* drop);  // the same with these colours
engine::TextStyle Headline(float size);                    // the same with relief: large titles over the world
engine::TextStyle Gold(float size);                        // for victories; give the label the colour GoldTop
engine::TextStyle Number(float size = 140);                // for the main number on a panel; use NumberTop
engine::TextStyle Plain(float size);                       // headings (84) and rows (58) on panels; use Ink
engine::TextStyle Lines(float size, float smallest = 34);  // the same for several lines
engine::TextStyle Note(float size = 30);                   // running text (38) in Soft; small notes in Muted
engine::TextStyle Left(engine::TextStyle style);           // aligns to the left instead of the middle
engine::TextStyle Grouped(engine::TextStyle style);        // separates the thousands of large numbers
inline const base::Color GoldTop = base::Color::Hex("FFFBD8");
inline const base::Color NumberTop = base::Color::Hex("4A37A8");
inline const base::Color Ink = base::Color::Hex("2A1B5E");
inline const base::Color Soft = base::Color::Hex("5A4C8A");
inline const base::Color Muted = base::Color::Hex("8B7FB8");
inline const base::Color FaceTop = base::Color::Hex("B4EBFF"),
                         FaceBottom = base::Color::Hex("5CC0F8");  // behind the picture of a player

engine::Label& AddText(engine::Rect& parent, const std::string& name, const Layout& layout,
                       const engine::TextStyle& style, const std::string& text = "",
                       base::Color color = base::Color::White);
engine::Picture& AddPicture(engine::Rect& parent, const std::string& name, const Layout& layout,
                            const std::string& sprite);
// Rays behind a prize. They reach to the edge of a round area.
engine::Drawing& AddRays(engine::Rect& parent, const Layout& layout, float alpha);
// The same for white panels, as a coloured picture.
engine::Picture& AddSunRays(engine::Rect& parent, const Layout& layout, base::Color color);
void AddSpark(engine::Rect& parent, base::Vec2 fromMiddle, float size);  // a twinkling star

// ---- controls: the front of a button sinks when pressed, and springs back; disabled controls are grey ----

// If `sprite` is not empty, its picture is to the left of the text.
engine::Button& AddButton(engine::Rect& parent, const std::string& name, const Layout& layout, const Hue& hue,
                          const std::string& text, const std::string& sprite = "");
// Adds only the picture and text of such a button to `face`, the front of a button of this height. For buttons whose
// content changes.
engine::Label& AddCaption(engine::Rect& face, float height, const Hue& hue, const std::string& text,
                          const std::string& sprite);
engine::Button& AddRoundButton(engine::Rect& parent, const std::string& name, const Layout& layout, const Hue& hue,
                               const std::string& sprite);
// A round button for events on the home screen, 132 wide, with a label below for its time or count. Returns the label;
// its `FindAbove<Button>()` is the button, which has room for a badge.
engine::Label& AddEventButton(engine::Rect& parent, const std::string& name, const Layout& layout, const Hue& hue,
                              const std::string& sprite, const std::string& text);
void SetHue(engine::Button& button, const Hue& hue);  // changes the colour of a round button
engine::Button& AddPriceButton(engine::Rect& parent, const std::string& name, const Layout& layout,
                               const std::string& sprite, const std::string& price);
// The button "Close" at the panel's upper right corner. In a popup, the back key presses it, too.
engine::Button& AddCloseButton(engine::Rect& panel);
// Pulses the button that the player should press next.
void Breathe(engine::Button& button);
// Pulses for ever between the scales 1 and `size`. Each way takes `seconds`.
void Breathe(engine::Component& thing, float size, float seconds);
// A tapping hand at this distance from the middle of its target.
engine::Rect& AddHand(engine::Rect& parent, base::Vec2 offset);
// A hand that appears, drags to the side and disappears, again and again.
engine::Rect& AddDragHand(engine::Rect& parent, const engine::Layout& layout);

// ---- containers ----

// Paints a disc whose edge fades over `softness`.
void PaintDisc(engine::Brush& brush, base::Vec2 middle, float radius, base::Color color, float softness = 0);
// Paints behind the content that is added to the area later.
engine::Drawing& AddGround(engine::Rect& area, engine::Drawing::Painter painter);

// A panel with a ribbon across its top edge.
engine::Rect& AddPanel(engine::Rect& parent, const std::string& name, const Layout& layout, const std::string& title,
                       const Hue& hue = Hue::Grape);
// Only the ribbon, as wide as its title.
engine::Rect& AddRibbon(engine::Rect& parent, const std::string& name, Layout layout, const std::string& title,
                        const Hue& hue, float widest);
// A coloured window in a panel, with light behind a prize.
engine::Rect& AddStage(engine::Rect& panel, const Layout& layout, const Hue& hue = Hue::Grape);
// The same with rays and stars, for one picture.
engine::Rect& AddShowcase(engine::Rect& panel, const Layout& layout, const Hue& hue = Hue::Grape);
engine::Rect& AddRow(engine::Rect& parent, const std::string& name, const Layout& layout,
                     const Hue& hue = Hue::Grape);  // a pale field in the hue
// A coloured square with a picture, at the start of a row.
engine::Rect& AddTile(engine::Rect& parent, const std::string& name, const Layout& layout, const Hue& hue,
                      const std::string& sprite);
// A row with a tile, a text and a switch.
engine::Toggle& AddSwitch(engine::Rect& parent, const std::string& name, const Layout& layout, const Hue& hue,
                          const std::string& sprite, const std::string& text);
// The balance of a currency. The returned label shows the amount. The picture "CoinIcon" beside it is the target for
// flying coins.
engine::Label& AddPurse(engine::Rect& parent, const std::string& name, const Layout& layout, const std::string& sprite);
// Shows won coins on a golden strip: pictures of coins, and their number. Returns the label for the number; its parent
// contains only this label and the pictures.
engine::Label& AddCoinPrize(engine::Rect& parent, const Layout& layout);
engine::Picture& AddAvatar(engine::Rect& parent, const std::string& name, const Layout& layout,
                           const std::string& sprite);  // the picture of a player in a white ring
// A small mark with a number, which draws the player's attention.
engine::Label& AddBadge(engine::Rect& parent, const std::string& name, const Layout& layout);
// The number of items that the player has.
engine::Label& AddCount(engine::Rect& parent, const std::string& name, const Layout& layout);
// Marks something as done or chosen.
void AddTick(engine::Rect& parent, const Layout& layout);
// A speech bubble that explains why something cannot be used now. `arrow` says where its arrow is: (0.5, 0) is the
// middle of the lower edge. If you move the parent of the returned text aside, the arrow stays.
engine::Label& AddTip(engine::Rect& parent, const std::string& name, const Layout& layout, const std::string& text,
                      base::Vec2 arrow = {0.5f, 0});
engine::Slider& AddBar(engine::Rect& parent, const std::string& name, const Layout& layout, float inset = 8);

// ---- popups ----

// Adds an area that covers the screen, for content that needs 1080 x 1920 units. If the screen is smaller, the area
// shrinks its content. `height`: 1 if only the height of the screen counts, 0 if only its width counts, 0.5 for both.
engine::Rect& AddShrinking(engine::Rect& screen, float height = 1);

// The root of a popup that a scene's managers fill. Add the component to it that ScenePopupBindings binds.
engine::Rect& AddPopup(engine::GameObject& object);
// Add it before the panel: a tap beside the panel then works like the back key.
void AddBackground(engine::Rect& screen);

// ---- entrances ----
// For popups and their items. To show several items one after another, raise `delay` by 0.05 s for each.

engine::Playback PopIn(engine::Rect& area, float delay = 0);  // the area is invisible until the delay is over

}  // namespace kit
