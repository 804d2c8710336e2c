#pragma once
#include <any>
#include <typeindex>

#include "base/Event.h"
#include "game/common/Game.h"

namespace game {

// Base class for the data with which a popup is opened.
struct TuftPopupData {
  virtual ~TuftPopupData() = default;

 protected:
  TuftPopupData() = default;
};

// A popup that is part of its screen, independent of PopupManager. The derived class opens and closes it, and raises
// the events.
class TuftPopup : public Component {
 public:
  Event<TuftPopup&> PopupOpening, PopupOpened, PopupClosing, PopupClosed;

  virtual std::type_index DataType() const = 0;  // the type that Open expects
  virtual void Open(const std::any& data) = 0;
  virtual void Close() = 0;
  virtual void CloseInstant() = 0;

 protected:
  void OnPopupOpening() { PopupOpening.Raise(*this); }
  void OnPopupOpened() { PopupOpened.Raise(*this); }
  void OnPopupClosing() { PopupClosing.Raise(*this); }
  void OnPopupClosed() { PopupClosed.Raise(*this); }
};

template <class T>
class TuftPopupWith : public TuftPopup {
 public:
  std::type_index DataType() const override { return typeid(T); }
};

}  // namespace game
