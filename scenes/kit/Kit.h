#pragma once
#include <string>

#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Moulded.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Slider.h"

// What every screen is made of. Builders add an object to a parent and give back its main part:
//
//   kit::AddButton(panel, "Play", Layout::Bottom({470, 150}, 60), Hue::Mango, "PLAY").Clicked.Add(this, &Menu::Play);
//
// Sizes that go together: play button 184 high, main button 150, button in a row 104 to 118, price 68, round 108 to
// 132.
namespace kit {
using engine::Hue;
using engine::Layout;

// ---- text ----

engine::TextStyle Title(float size, const Hue& hue = Hue::Grape);  // white with an outline, on pictures and colours
engine::TextStyle Outlined(float size, const char* outline, const char* drop);  // the same in these colours
engine::TextStyle Headline(float size);                    // the same, moulded: large ones over the world
engine::TextStyle Gold(float size);                        // of victories; give the label the colour GoldTop
engine::TextStyle Number(float size = 140);                // what counts on a panel; with NumberTop
engine::TextStyle Plain(float size);                       // headings (84) and rows (58) on panels, in Ink
engine::TextStyle Lines(float size, float smallest = 34);  // the same in several lines
engine::TextStyle Note(float size = 30);                   // running text (38) in Soft; small and Muted
engine::TextStyle Left(engine::TextStyle style);           // beginning at the left instead of centred
engine::TextStyle Grouped(engine::TextStyle style);        // large numbers with a mark between their thousands
inline const base::Color GoldTop = base::Color::Hex("FFFBD8");
inline const base::Color NumberTop = base::Color::Hex("4A37A8");
inline const base::Color Ink = base::Color::Hex("2A1B5E");
inline const base::Color Soft = base::Color::Hex("5A4C8A");
inline const base::Color Muted = base::Color::Hex("8B7FB8");
inline const base::Color FaceTop = base::Color::Hex("B4EBFF"),
                         FaceBottom = base::Color::Hex("5CC0F8");  // behind a face

engine::Label& AddText(engine::Rect& parent, const std::string& name, const Layout& layout,
                       const engine::TextStyle& style, const std::string& text = "",
                       base::Color color = base::Color::White);
engine::Picture& AddPicture(engine::Rect& parent, const std::string& name, const Layout& layout,
                            const std::string& sprite);
// Behind what is celebrated. They reach to the edge of a round area.
engine::Drawing& AddRays(engine::Rect& parent, const Layout& layout, float alpha);
// The same on white panels, as a picture in a colour.
engine::Picture& AddSunRays(engine::Rect& parent, const Layout& layout, base::Color color);
void AddSpark(engine::Rect& parent, base::Vec2 fromMiddle, float size);  // a star that twinkles

// ---- what is pressed: the face sinks, and springs back; what cannot be pressed now is grey ----

// With a picture in front of its text when one is given.
engine::Button& AddButton(engine::Rect& parent, const std::string& name, const Layout& layout, const Hue& hue,
                          const std::string& text, const std::string& sprite = "");
// The same picture and text on the face of a button of this height, when it shows one thing or another.
engine::Label& AddCaption(engine::Rect& face, float height, const Hue& hue, const std::string& text,
                          const std::string& sprite);
engine::Button& AddRoundButton(engine::Rect& parent, const std::string& name, const Layout& layout, const Hue& hue,
                               const std::string& sprite);
// For what goes on beside the path: a round button 132 wide, with a label below it for its time or count. Gives the
// label; the button is the object above it, and has room for a badge.
engine::Label& AddEventButton(engine::Rect& parent, const std::string& name, const Layout& layout, const Hue& hue,
                              const std::string& sprite, const std::string& text);
void SetHue(engine::Button& button, const Hue& hue);  // from now on, of a round button
engine::Button& AddPriceButton(engine::Rect& parent, const std::string& name, const Layout& layout,
                               const std::string& sprite, const std::string& price);
engine::Button& AddCloseButton(engine::Rect& panel);                // on its upper right corner, "Close"; the back key
void Breathe(engine::Button& button);                               // the one that the player should press next
void Breathe(engine::Component& thing, float size, float seconds);  // for ever, from its own size to this one
engine::Rect& AddHand(engine::Rect& parent, base::Vec2 offset);     // taps, so far from the middle of what to press
engine::Rect& AddDragHand(engine::Rect& parent, const engine::Layout& layout);  // comes, drags to the side and goes

// ---- what holds things ----

engine::Drawing& AddGround(engine::Rect& area, engine::Drawing::Painter painter);  // behind all that is in it

// A panel with a ribbon half over its top edge.
engine::Rect& AddPanel(engine::Rect& parent, const std::string& name, const Layout& layout, const std::string& title,
                       const Hue& hue = Hue::Grape);
// The same ribbon by itself, as wide as its title.
engine::Rect& AddRibbon(engine::Rect& parent, const std::string& name, Layout layout, const std::string& title,
                        const Hue& hue, float widest);
// A coloured window in a panel, with light behind what can be won.
engine::Rect& AddStage(engine::Rect& panel, const Layout& layout, const Hue& hue = Hue::Grape);
// Also with rays and stars, for one picture.
engine::Rect& AddShowcase(engine::Rect& panel, const Layout& layout, const Hue& hue = Hue::Grape);
engine::Rect& AddRow(engine::Rect& parent, const std::string& name, const Layout& layout,
                     const Hue& hue = Hue::Grape);  // a pale field of that colour
// A coloured square with a white picture, for the beginning of a row.
engine::Rect& AddTile(engine::Rect& parent, const std::string& name, const Layout& layout, const Hue& hue,
                      const std::string& sprite);
// A row with a tile, a text and a switch.
engine::Toggle& AddSwitch(engine::Rect& parent, const std::string& name, const Layout& layout, const Hue& hue,
                          const std::string& sprite, const std::string& text);
// The balance of a currency. The label shows the amount, its object's child "CoinIcon" is where things fly to.
engine::Label& AddPurse(engine::Rect& parent, const std::string& name, const Layout& layout, const std::string& sprite);
// Coins that were won, on a golden strip. The label shows how many; its parent holds what lies on the strip.
engine::Label& AddCoinPrize(engine::Rect& parent, const Layout& layout);
engine::Picture& AddAvatar(engine::Rect& parent, const std::string& name, const Layout& layout,
                           const std::string& sprite);                                         // a face in a white ring
engine::Label& AddBadge(engine::Rect& parent, const std::string& name, const Layout& layout);  // calls the player
engine::Label& AddCount(engine::Rect& parent, const std::string& name, const Layout& layout);  // how many he has
void AddTick(engine::Rect& parent, const Layout& layout);                                      // done, or chosen
// A bubble that says why something cannot be used now. Its arrow is at this part of the area's edge, and stays there
// when the text's parent moves aside.
engine::Label& AddTip(engine::Rect& parent, const std::string& name, const Layout& layout, const std::string& text,
                      base::Vec2 arrow = {0.5f, 0});
engine::Slider& AddBar(engine::Rect& parent, const std::string& name, const Layout& layout, float inset = 8);

// ---- popups ----

// For content that is as high as most screens: an area that shrinks on smaller ones, following their width at 0 and
// their height at 1.
engine::Rect& AddShrinking(engine::Rect& screen, float height = 1);

// The screen of a popup that managers of a scene fill. The panel that they bind, a component, goes on it.
engine::Rect& AddPopup(engine::GameObject& object);
void AddBackground(engine::Rect& screen);  // before the panel: a tap beside that does what the back key does

// ---- how things come: popups, and items that follow each other by 0.05 s ----

engine::Playback PopIn(engine::Rect& area, float delay = 0);  // unseen until then

}  // namespace kit
