#pragma once
#include <functional>
#include <string>
#include <vector>

#include "base/Maths.h"
#include "game/kits/Orders.h"

namespace game {

enum class PopupPresentation { Dialog = 0, Fullscreen = 1 };    // Dialogs keep free of notches
enum class PopupBackdrop { None = 0, Dimmed = 1, Opaque = 2 };  // Dimmed: what lies behind, blurred and tinted
enum class PopupCachePolicy { DestroyOnClose = 0, Cache = 1, KeepResident = 2 };  // Resident ones are never pushed out

// How long a popup ignores taps that were meant for what was there before (see TapGuard). BySelf: long, unless the
// press of a button opens it. Awaited: shortly, since a press always leads to it, if only later. Hurried: not at all,
// since its first taps only hurry what it shows.
enum class PopupArrival { BySelf = 0, Awaited = 1, Hurried = 2 };

// One kind of popup.
struct PopupDefinition {
  std::string id;             // what callers ask for
  std::string resourcesPath;  // the name of its template, whose top object carries a PopupView
  int priority = 0;           // higher ones open first; a request may bring its own
  PopupPresentation presentation = PopupPresentation::Dialog;
  bool modal = true;  // nothing below it takes touches
  PopupBackdrop backdrop = PopupBackdrop::Dimmed;
  base::Color backdropColor = base::Color::Black.WithAlpha(0.6f);  // its alpha counts only for Dimmed
  bool hideCoveredPopups = false;                                  // all below it disappear while it is there
  PopupCachePolicy cachePolicy = PopupCachePolicy::Cache;
  int maxCachedInstances = 1;
  int prewarmCount = 0;  // made ahead of the first request
  PopupArrival arrival = PopupArrival::BySelf;
};

// Every popup that the game can open, and what holds for all of them.
struct PopupCatalog {
  std::vector<PopupDefinition> popups;
  int maxCachedInstances = 8;                     // of all kinds together, resident ones not counted
  base::Vec2 referenceResolution = {1080, 1920};  // the screen that popups are made for
  float matchWidthOrHeight = 1;                   // on others they grow with the width (0) or the height (1)
  int sortingOrder = CanvasOrder::Popups;         // of the lowest popup's canvas
  float operationTimeout = 15;                    // seconds that a popup has to load, to open and to close
  float dimmingAboveOthers = 1;         // of the backdrop's alpha, where one lies above another and both would add up
  bool clearsViewWhileClosing = false;  // what a popup hides or dims comes back while it still closes, not after that
  bool guardsTaps = false;  // a popup ignores taps for a moment after it has appeared, as its `arrival` says
  // Of the advert below dialogs, which end above it. None: there is never one.
  std::function<float()> bannerHeight = {};
};

}  // namespace game
