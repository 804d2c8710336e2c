#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {
struct GSEventData;

// A target for flying rewards in a panel.
struct CollectorTarget {
  std::string key;  // such as "CASH"
  Ref<GameObject> target;
};

// Base class for the behaviour of a panel. Override what the panel needs; GSUIEventHandler calls it.
class GSUIPanelController : public Component {
 public:
  std::vector<CollectorTarget> collectorTargets;
  std::function<void(bool)> callback;  // free for the panel's use

  virtual void SetEvents(const std::vector<GSEventData>&, const std::string& /*key*/) {}
  virtual void Init(const std::vector<std::string>&) {}     // called after opening
  virtual void SetData(const std::vector<std::string>&) {}  // also called while closed; the first field names the data
  virtual void OnFront() {}                                 // called for the top panel when another one was closed
  virtual void OnBehind() {}                                // called for all open panels before a panel opens
  virtual void OnBackKey() {}                               // called for the top panel, unless the key closes it

  Ref<GameObject> GetCollectorTarget(const std::string& key) const;  // the first match, or null

 protected:
  static void Send(const char* channel, const char* action, const std::string& parameter = "");  // on GSEvents::Tower
  void SlideTo(int slot, float seconds);  // 0 is on the screen, others are beside it; replaces a running slide

 private:
  Playback sliding_;
};

// The root of a panel. Commands address it by the name of its object, such as "PanelShop".
class GSUIPanel : public Component {
 public:
  enum class PanelType { Full, Popup, PopupModal };
  PanelType containerType = PanelType::Full;
  bool IsReused = true;  // false: destroyed when closed. GSUIEventHandler sets false for copies of templates
  // Darkens what is behind the panel. The back key then closes the panel, unless it is a PopupModal.
  bool HasBack = false;
  Ref<GSUIPanelController> controller;  // may be null

  // These calls are passed on to the controller.
  void Init(const std::vector<std::string>& arguments);
  void SetData(const std::vector<std::string>& fields);
  void SetEvents(const std::vector<GSEventData>& data, const std::string& key);
  void OnFront();
  void OnBehind();
};

}  // namespace game
