#include "game/home/leagues/LeagueLeaderboardView.h"

#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/home/leagues/League.h"
#include "game/parts/widgets/Confetti.h"

namespace game {

LeaderboardBackgroundData LeagueLeaderboardView::GetLeagueBackgroundData(const League& league) {
  return {.bottomColor = Color::Hex(league.bottomColor),
          .topColor = Color::Hex(league.topColor),
          .glowColor = Color::Hex(league.primaryColor),
          .iconTint = Color::Hex(league.pictureFrameColor)};
}

void LeagueLeaderboardView::ApplyLeagueBackground(const LeaderboardBackgroundData& data) {
  topColor = data.topColor;
  bottomColor = data.bottomColor;
  glowColor = data.glowColor;
  stoneColor = data.iconTint;
  for (const Ref<Drawing>& painted : {sky, ribbon}) {
    if (painted) painted->Repaint();
  }
}

void LeagueLeaderboardView::SetUpView(const League& league) {
  darkColor = Color::Hex(league.secondaryColor);
  if (leagueName) {
    TextStyle style = leagueName->Style();
    style.outlineColor = style.dropColor = colorsName ? Color::Hex("FF8000") : darkColor;
    leagueName->SetStyle(style);
    if (colorsName) leagueName->SetColor(darkColor);
    leagueName->SetText(league.NameInWords());
  }
  for (const auto& [picture, sprite] : {std::pair{trophy, &league.trophy},
                                        {gems, &league.gems},
                                        {header, &league.headerBg},
                                        {leafLeft, &league.leaf},
                                        {leafRight, &league.leaf}}) {
    if (picture && !sprite->empty()) picture->SetSprite(*sprite);
  }
  ApplyLeagueBackground(GetLeagueBackgroundData(league));
  if (!gemFx) return;
  gemFx->colors = {{darkColor, Mix(darkColor, Color::Black, 0.3f)}};
  gemFx->Play();
}

void LeagueLeaderboardView::HighlightArrowsAnim() {
  constexpr float wait = 1, stay = 2.75f, change = 0.25f;
  SkipHighlightArrows();
  if (!highlightArrows) return;
  const Vec3 away = highlightArrows->Scale();
  Sequence show;
  show.At(wait, StretchTo(*highlightArrows, {1, away.y, away.z}, change).Ease(Ease::OutQuad));
  show.At(wait + change + stay, StretchTo(*highlightArrows, away, change).Ease(Ease::OutQuad));
  show.Play(highlightArrows);
}

void LeagueLeaderboardView::SkipHighlightArrows() {
  if (!highlightArrows) return;
  StopTweens(highlightArrows);
  const Vec3 placed = highlightArrows->Scale();
  highlightArrows->SetScale({0, placed.y, placed.z});
}

}  // namespace game
