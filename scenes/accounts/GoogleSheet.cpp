/*
 * Shows a list of people on a sheet and hands the chosen one to a waiting caller. Ask stores the
 * callback and opens the sheet; the rows, the Cancel button and the back key end in Answer, which
 * closes the sheet and calls back once, with null for a cancel. The stored callback is what tells
 * that someone waits.
 */
#include <utility>

#include "engine/input/Input.h"
#include "engine/platform/AppEvents.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/common/Game.h"
#include "scenes/accounts/AccountTemplates.h"
#include "scenes/accounts/PhoneSheet.h"
#include "scenes/kit/Kit.h"
#include "sdk/identity/SimulatedGoogleSignIn.h"

namespace scenes {
using namespace game;

namespace {
using Person = sdk::SimulatedGoogleSignIn::Person;
constexpr float rowHeight = 190;

class GoogleSheet : public Component, public sdk::SimulatedGoogleSignIn::Sheet {
 public:
  PhoneSheet sheet;

  void Ask(std::function<void(const Person*)> answer) override {
    Answer(nullptr);  // an earlier caller has stopped waiting
    answer_ = std::move(answer);
    sheet.Open();
  }
  void Answer(const Person* chosen) {
    // A second tap finds no callback and does nothing.
    if (!answer_) return;
    sheet.screen->SetActive(false);
    // Emptied before the call, so that a callback that calls Ask again keeps its new request.
    std::exchange(answer_, nullptr)(chosen);
  }

 private:
  void OnCreated() override {
    Current = this;
    AppEvents::Frame.Add(this, &GoogleSheet::HearBackKey);
  }
  void HearBackKey() {
    // The callback is tested first, so a back press is taken only while someone waits for an
    // answer.
    if (answer_ && Input::TakeBackPress()) Answer(nullptr);
  }
  void OnDestroyed() override { Current = nullptr; }
  std::function<void(const Person*)> answer_;
};

void AddPerson(Rect& sheet, const Person& person, float distance, GoogleSheet& owner) {
  Picture& row = sheet.AddChild<Picture>(person.name, Layout::Top({900, rowHeight}, distance));
  row.SetColor(Color::White);
  // Keeps the address of the person, not a copy, so the list from People() has to outlive the
  // rows.
  row.Object().Add<Button>().Clicked.Add([&owner, &person] { owner.Answer(&person); });
  Rect& area = row.Area();
  kit::AddAvatar(area, "Face", Layout::At({0, 0.5f}, {130, 130}, {30, 0}), person.picture);
  const auto line = [](float height, float offset) {
    // The text starts at 196 and is 900 - 220 = 680 wide, which leaves 24 at the right.
    return Layout{{0, 0.5f}, {1, 0.5f}, {0, 0.5f}, {196, offset}, {-220, height}};
  };
  kit::AddText(area, "Name", line(64, 28), kit::Left(kit::Plain(52)), person.name, kit::Ink);
  kit::AddText(area, "Address", line(44, -34), kit::Left(kit::Note(36)), person.email, kit::Soft);
}

}  // namespace

void AddGoogleSheet(Scene& scene) {
  GameObject& object = scene.AddObject("Google Sign-In");
  object.KeepBetweenScenes();
  Canvas& canvas = object.Add<Canvas>();
  GoogleSheet& owner = object.Add<GoogleSheet>();
  owner.sheet = {canvas, 860, "Choose an account", "to continue to Spin Drop"};
  Rect& area = *owner.sheet.sheet;
  // Cancel starts at 860 - 60 - 118 = 682, so there is room above it for two rows, which end at
  // 240 + 2 * 190 = 620.
  float distance = 240;
  for (const Person& person : sdk::SimulatedGoogleSignIn::People()) {
    AddPerson(area, person, distance, owner);
    distance += rowHeight;
  }
  kit::AddButton(area, "Cancel", Layout::Bottom({420, 118}, 60), Hue::Milk, "CANCEL").Clicked.Add([&owner] {
    owner.Answer(nullptr);
  });
}

}  // namespace scenes
