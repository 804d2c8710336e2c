/*
 * Fills a rival's card and runs the shuffle shown during the search for an opponent. SetSearching
 * sets a flag and starts the Shuffle routine, which shows a random player at each step until it
 * finds the flag cleared. Scene references are tested before use, so a card may lack some parts.
 */
#include "spare/parts/PlayerCard.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/parts/namesandphotos/PlayerProfile.h"
#include "game/parts/texts/AbbrevationUtility.h"

namespace game {
constexpr double secondsForEach = 0.2;

static void Restart(const Ref<TweenAnimation>& animation) {
  if (animation) animation->DORestart();
}

std::string PlayerCard::GetName() const { return username ? username->Text() : ""; }
std::string PlayerCard::GetSkin() const { return picture ? picture->SpriteName() : ""; }

void PlayerCard::SetUser(const PlayerCard& other) {
  // Copied only if both cards have the part; otherwise this card keeps what it shows.
  if (username && other.username) username->SetText(other.GetName());
  if (score && other.score) score->SetText(other.score->Text());
  if (picture && other.picture) picture->SetSprite(other.GetSkin());
}
void PlayerCard::SetUser(const PlayerProfile& profile, const std::string& skinSprite) {
  if (username) username->SetText(profile.Name);
  if (picture) picture->SetSprite(skinSprite);
}
void PlayerCard::SetRandomUser() {
  const std::vector<PlayerProfile> players = PlayerProfileGenerator::GetRandomProfiles(1);
  if (!players.empty()) SetUser(players.front(), PlayerProfileGenerator::GetRandomSkin());
}

void PlayerCard::SetSearching(bool state) {
  isSearching_ = state;
  // A routine that still runs is kept. If the search is switched off and on again between two
  // steps, the routine sees only the final value, and no second one starts.
  if (state && Object().IsActiveInScene() && !shuffle_.IsRunning()) shuffle_ = StartRoutine(Shuffle());
}

namespace {
// Keeps an animator in its first pose until the search ends.
struct Rest {
  explicit Rest(const Ref<Animator>& resting) : animator(resting) {
    if (!animator) return;
    animator->Rebind();
    animator->SetEnabled(false);
  }
  ~Rest() {
    if (animator) animator->SetEnabled(true);
  }
  Ref<Animator> animator;
};
}  // namespace

Routine PlayerCard::Shuffle() {
  // Lives as long as the routine, so its destructor enables the animator again when the loop ends
  // or the routine is destroyed.
  const Rest rest(anim);
  while (isSearching_) {
    for (const Ref<TweenAnimation>& one : anims) {
      if (one) one->DOComplete();
      Restart(one);
    }
    SetRandomUser();
    // The flag is tested only after this wait, so a shuffle can outlast the search by up to one
    // step.
    co_await Seconds(secondsForEach);
  }
}

// Continues the search, which pauses while the card is hidden.
void PlayerCard::OnEnabled() { SetSearching(isSearching_); }

void PlayerCard::SetBounce(bool state) {
  if (anim) anim->Switch(BOUNCE_ANIM, state);
}
void PlayerCard::DoPop() { Restart(doAnimPop); }

void PlayerCard::SetScore(int currentScore) {
  if (!score) return;
  // Zero skips both the abbreviation and the pop, so resetting a score is not animated.
  score->SetText(currentScore == 0 ? "0" : AbbrevationUtility::AbbreviateScore(currentScore));
  if (currentScore != 0) Restart(scorePop);
}

void PlayerCard::SetDead(bool state) {
  if (dead) dead->SetActive(state);
}
void PlayerCard::Sethighlight(bool state) {
  if (highlight) highlight->SetActive(state);
}

}  // namespace game
