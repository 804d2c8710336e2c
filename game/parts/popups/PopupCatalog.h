#pragma once
#include <functional>
#include <string>
#include <vector>

#include "base/Maths.h"
#include "game/common/helpers/Orders.h"

namespace game {

enum class PopupPresentation { Dialog = 0, Fullscreen = 1 };    // Dialogs stay within the safe area
enum class PopupBackdrop { None = 0, Dimmed = 1, Opaque = 2 };  // Dimmed: the background is blurred and tinted
// KeepResident: stays in a full cache; only clearing the cache removes it
enum class PopupCachePolicy { DestroyOnClose = 0, Cache = 1, KeepResident = 2 };

// How long a popup ignores taps that were meant for the screen before (see TapGuard). BySelf: long, unless a button
// opens the popup. Awaited: short, since this popup always follows a button press, even if it opens some time later.
// Hurried: not at all, since its first taps only speed up what it shows.
enum class PopupArrival { BySelf = 0, Awaited = 1, Hurried = 2 };

// Describes one kind of popup.
struct PopupDefinition {
  std::string id;                  // what callers ask for
  std::string resourcesPath = {};  // name of the template; its top object needs a PopupView
  int priority = 0;                // higher ones open first; a request may override it
  PopupPresentation presentation = PopupPresentation::Dialog;
  bool modal = true;  // blocks touches on everything below
  PopupBackdrop backdrop = PopupBackdrop::Dimmed;
  base::Color backdropColor = base::Color::Black.WithAlpha(0.6f);  // alpha is only used for Dimmed
  bool hideCoveredPopups = false;                                  // hides all popups below
  PopupCachePolicy cachePolicy = PopupCachePolicy::Cache;
  int maxCachedInstances = 1;
  int prewarmCount = 0;  // number of instances made in advance, in idle frames
  PopupArrival arrival = PopupArrival::BySelf;
};

// All popups of the game, and their common settings.
struct PopupCatalog {
  std::vector<PopupDefinition> popups;
  int maxCachedInstances = 8;                     // for all kinds together, without resident ones
  base::Vec2 referenceResolution = {1080, 1920};  // screen size for which popups are designed
  float matchWidthOrHeight = 1;                   // on other screens popups scale with the width (0) or the height (1)
  int sortingOrder = CanvasOrder::Popups;         // for the canvas of the lowest popup
  float operationTimeout = 15;                    // seconds that loading, opening and closing may each take
  float dimmingAboveOthers = 1;         // factor for the backdrop's alpha above another popup, where both would add up
  bool clearsViewWhileClosing = false;  // shows what is behind a popup when closing begins, not when it ends
  bool guardsTaps = false;              // popups ignore taps for a moment after they appear, depending on `arrival`
  // Returns the height of the banner advert at the lower edge. Dialogs end above the banner. Null: there are no
  // banners.
  std::function<float()> bannerHeight = {};
};

}  // namespace game
