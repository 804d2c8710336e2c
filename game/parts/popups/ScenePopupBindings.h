#pragma once
#include <functional>
#include <map>
#include <stdexcept>

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "game/parts/popups/PopupHandle.h"

namespace game {

// Lets the managers of a scene open and fill popups, whose templates are in the catalog. Add it to the scene of the
// managers, with an entry for the id of each popup. A scene may have several of these components.
//
// A manager says what happens when its popup opens:
//
//   ScenePopupBindings::Show<RaceModePopupStart>(*this, "race-start", [this](RaceModePopupStart& popup) {
//     popup.SetupStarUI(offer);
//   });
class ScenePopupBindings : public Component {
  struct Entry;  // for one popup id

 public:
  void Add(const std::string& id) { entries_[id]; }  // adds a popup without bindings

  // While the popup is open, `field` of `owner` refers to the popup's first component of that type.
  template <class Owner, class Panel>
  void Bind(const std::string& id, Owner& owner, Ref<Panel> Owner::* field);
  // While the popup is open, its button calls the method of `owner`.
  template <class Panel, class Owner>
  void BindClick(const std::string& id, Ref<Button> Panel::* button, Owner& owner, void (Owner::*method)());

  using Ready = std::function<void()>;
  // Only called for a popup that has opened. To learn also that a popup never opened, subscribe to `Completed` of its
  // HandleFor.
  using Released = std::function<void(PopupCompletion)>;

  // Opens the popup and calls `fill` with its panel. Does nothing if the popup is already open or waits to open.
  // Returns false if the scene has no such popup, or if called inside `fill` of the same popup.
  template <class Panel>
  static bool Show(Component& owner, const std::string& id, std::function<void(Panel&)> fill, Released released = {},
                   const std::string& parentId = "");
  // The same without a panel.
  static bool Show(Component& owner, const std::string& id, Ready ready = {}, Released released = {},
                   const std::string& parentId = "");
  // Call it directly after Show: runs `call` if the popup is refused or fails.
  static void WhenItFails(Component& owner, const std::string& id, const std::function<void()>& call);
  static bool Hide(const Component& owner, const std::string& id);       // returns false if the scene has no such popup
  static bool Knows(const Component& owner, const std::string& id);      // true if the scene has such a popup
  static bool IsShowing(const Component& owner, const std::string& id);  // true also while the popup waits to open
  static bool IsBound(const Component& owner, const std::string& id);    // true while its `ready` is running
  static std::shared_ptr<PopupHandle> HandleFor(const Component& owner, const std::string& id);
  template <class T>
  static Ref<T> ViewComponent(const Component& owner, const std::string& id);

  // The data of a request.
  struct ScenePopupData {
    Ref<ScenePopupBindings> scene;
    Entry* entry;  // valid as long as the scene
    Ref<Component> owner;
    Ready ready;
    Released released;
    bool opened = false;
  };
  static void Apply(const ScenePopupData& data, GameObject& view);
  static void Open(ScenePopupData& data);
  static void Release(ScenePopupData& data, PopupCompletion completion);

  // ---- for callers outside this game ----
  // Like Show, but `ready` gets the whole popup.
  static bool ShowView(Component& owner, const std::string& id, std::function<void(GameObject&)> ready,
                       Released released = {}, const std::string& parentId = "");
  static void ResetScenes() { scenes.clear(); }  // forgets all present scenes

 private:
  using Undo = std::function<void()>;
  using Binding = std::function<Undo(GameObject& popup)>;
  struct Entry {
    std::vector<Binding> bindings;
    std::vector<Undo> applied;
    std::shared_ptr<PopupHandle> handle;  // until it is completed
    Ref<GameObject> view;
    bool executing = false;  // `ready` is running
  };
  struct Found {
    Ref<ScenePopupBindings> scene;
    Entry* entry = nullptr;
    explicit operator bool() const { return entry != nullptr; }
  };
  static Found Find(const Component& owner, const std::string& id);
  static std::shared_ptr<PopupHandle> ParentFor(const Component& owner, const std::string& parentId);
  template <class T>
  static Ref<T> Needed(const Ref<T>& part, const std::string& id);  // throws if null
  template <class Panel>
  static Ref<Panel> FindPanel(GameObject& popup, const std::string& id);
  void OnCreated() override { scenes.emplace_back(this); }
  void OnDestroyed() override;

  inline static std::vector<Ref<ScenePopupBindings>> scenes;  // all existing ones, also disabled ones
  std::map<std::string, Entry> entries_;
};

// ---- implementation ----

template <class T>
Ref<T> ScenePopupBindings::Needed(const Ref<T>& part, const std::string& id) {
  if (!part) throw std::logic_error("Popup binding owner missing: " + id + "/" + base::TypeName(typeid(T)));
  return part;
}

template <class Panel>
Ref<Panel> ScenePopupBindings::FindPanel(GameObject& popup, const std::string& id) {
  return Needed(popup.FindBelow<Panel>(), id);
}

template <class Owner, class Panel>
void ScenePopupBindings::Bind(const std::string& id, Owner& owner, Ref<Panel> Owner::* field) {
  entries_[id].bindings.push_back([id, target = Ref<Owner>(owner), field](GameObject& popup) -> Undo {
    const Ref<Panel> panel = FindPanel<Panel>(popup, id);
    (*Needed(target, id)).*field = panel;
    return [target, field, panel] {  // keeps a field that was changed meanwhile
      if (target && (*target).*field == panel) (*target).*field = nullptr;
    };
  });
}

template <class Panel, class Owner>
void ScenePopupBindings::BindClick(const std::string& id, Ref<Button> Panel::* button, Owner& owner,
                                   void (Owner::*method)()) {
  entries_[id].bindings.push_back([id, target = Ref<Owner>(owner), button, method](GameObject& popup) -> Undo {
    const Ref<Button> pressed = (*FindPanel<Panel>(popup, id)).*button;
    pressed->Clicked.Add(Needed(target, id).Get(), method);
    return [target, pressed, method] {
      if (target && pressed) pressed->Clicked.Remove(target.Get(), method);
    };
  });
}

template <class Panel>
bool ScenePopupBindings::Show(Component& owner, const std::string& id, std::function<void(Panel&)> fill,
                              Released released, const std::string& parentId) {
  const auto ready = [id, fill = std::move(fill)](GameObject& popup) { fill(*FindPanel<Panel>(popup, id)); };
  return ShowView(owner, id, ready, std::move(released), parentId);
}

template <class T>
Ref<T> ScenePopupBindings::ViewComponent(const Component& owner, const std::string& id) {
  const Found found = Find(owner, id);
  return found && found.entry->view ? found.entry->view->template FindBelow<T>() : nullptr;
}

}  // namespace game
