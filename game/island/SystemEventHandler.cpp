#include "game/island/SystemEventHandler.h"

#include "base/Log.h"
#include "base/Text.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Graphics.h"
#include "engine/ui/Button.h"
#include "game/common/config/Config.h"
#include "game/common/config/MasterConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/tabs/NavBarLegacyGenericButton.h"
#include "game/island/panels/MasterStore.h"
#include "game/island/panels/ShopAmounts.h"
#include "game/parts/analytics/Analytics.h"
#include "game/parts/islandcommands/GSUIEventHandler.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/sound/SoundController.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/hud/PlatformLeaderboard.h"
#include "game/run/navbarandclouds/NavBarManager.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
using sdk::MorvikTevla;

static void PressTabOfTower() {
  for (const Ref<NavBarLegacyGenericButton>& tab : All<NavBarLegacyGenericButton>()) {
    if (tab->buttonType == NavBarButtonType::Tower) return tab->ButtonPressed();
  }
}

SystemEventHandler::SystemEventHandler() {
  eventGroupHandlerObjects = {"SYSTEM"};
  commands = {
      {"BUTTON",
       {[this](const Fields& fields) {
          events->TriggerEvent("SOUND", "PLAY_SFX", "BUTTON_CLICK");
          SetButtonAnalytics(fields);
        },
        2}},
      {"BUTTON_MUTED", {SetButtonAnalytics, 2}},
      {"ENABLE", {[this](const Fields& fields) { EnableButton(GSEvents::WholeNumber(fields[0])); }, 1}},
      {"DISABLE", {[this](const Fields& fields) { DisableButton(GSEvents::WholeNumber(fields[0])); }, 1}},
      {"RESOURCE_ANIMATION", {[](const Fields& fields) { PlayerInfo::Instance().StartResourceAnimation(fields[0]); }}},
      {"ADD", {[this](const Fields& fields) { AddResources(fields[0], GSEvents::WholeNumber(fields[1])); }, 2}},
      {"CHECK_REMOTE_CONFIG", {[this](const Fields& fields) { CheckRemoteConfig(fields[0]); }, 1}},
      {"SHOP", {[this](const Fields& fields) { ShopActions(fields[0], fields.size() > 1 ? fields[1] : ""); }}},
      {"MAP", {[this](const Fields&) { ToMap(); }}},
      {"MASTER", {[](const Fields&) {
         Preferences::Set(PlayerPrefsKeys::MASTER_POPUP_SHOWED, 1);
         PressTabOfTower();
       }}},
      {"AD_RV", {[this](const Fields& fields) { PlayRVAD(fields[0], Reply(fields)); }}},
      {"AD_IS", {[this](const Fields& fields) { PlayISAD(fields[0], Reply(fields)); }}},
      {"BANNER", {[](const Fields& fields) {
         if (Config<VortelMasterADConfig>().IsMasterBannerEnabled) SetBanner(GSEvents::IsTrue(fields[0]));
       }}},
      {"GDPR", {[](const Fields&) { OnShowGDPRClick(); }}},
      {"TOGGLE_SOUNDS", {[](const Fields&) { OnToggleSoundsClick(); }}},
  };
}

void SystemEventHandler::SetButtonAnalytics(const Fields& fields) { Analytics::SetButtonAnalytics(fields); }
void SystemEventHandler::EnableButton(int index) { buttons.at(static_cast<std::size_t>(index))->SetInteractable(true); }
void SystemEventHandler::DisableButton(int index) {
  buttons.at(static_cast<std::size_t>(index))->SetInteractable(false);
}

void SystemEventHandler::ToMap() {
  const Ref<NavBarManager> bar = NavBarManager::Instance();
  if (bar && bar->isInTransition()) return;  // the player is still arriving
  Graphics::Dissolve(0.2f);
  events->TriggerEvent("UI", "CLOSE_ALL");
  if (const auto scenes = Expected<SceneLoader>()) scenes->RemoveTowerScene();
  if (bar && bar->isInTransition()) events->TriggerEvent("UI", "FRONT_BLOCKER", "SHOW");  // blocks all touches
}

void SystemEventHandler::OnToggleSoundsClick() {
  SoundController::SetSoundEnabled(!SoundController::IsSoundEnabled());
  SoundController::ApplyVolume();
}
void SystemEventHandler::OnShowGDPRClick() { MorvikTevla::ShowGDPRSettings(); }
void SystemEventHandler::OnShowGameCenterClick() { PlatformLeaderboard::Show(); }

// Does not hide the banner after the player has left the mode: the home screen controls it by then.
void SystemEventHandler::SetBanner(bool isShown) {
  const Ref<VortelAdsManager> adverts = VortelAdsManager::Instance();
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  if (!adverts || (!isShown && scenes && !scenes->IsAway())) return;
  isShown ? adverts->ShowBanner() : adverts->HideBanner();
}

void SystemEventHandler::AddResources(const std::string& resource, int amount) {
  PlayerInfo& player = PlayerInfo::Instance();
  if (resource == "ENERGY") {
    player.AddDueEnergy();
    player.energyResource.Add(amount);
  }
  if (resource == "CASH") player.cashResource.Add(amount);
  if (resource == "TOKEN") player.tokenResource.Add(amount);
  if (resource == "STAR") player.starResource.Add(amount);
  if (resource == "SHIELD") player.shieldResource.Add(amount);
}

// ---- requests of panels ----

void SystemEventHandler::CheckRemoteConfig(const std::string& name) {
  PlayerInfo& player = PlayerInfo::Instance();
  const auto& master = Config<VortelMasterConfig>();
  const auto& adverts = Config<VortelMasterADConfig>();
  const int level = player.currentTowerLevel + 1;
  const auto answer = [&](const std::string& text, bool is) {
    events->TriggerEvent("UI", "SET_DATA_TO", text + (is ? "true" : "false"));
  };
  if (name == "BET_MULTIPLIER_ENABLED") {
    answer("PanelMenu|BET_MULTIPLIER_ENABLED|", master.betMultiplierUnlockLevel <= level);
  }
  if (name == "SYMBOL_EVENT_UNLOCKED") {
    const bool hasPlayed = master.symbolEventUnlockLevel <= level && player.playCount > 0;
    answer("PanelMenu|SYMBOL_EVENT_UNLOCKED|", hasPlayed || master.betMultiplierUnlockLevel < level);
  }
  if (name == "ATTACK_RV_ENABLED") player.SetAttackRV(adverts.IsShieldBlockedRVEnabled);
  if (name == "STEAL_RV_ENABLED") player.SetStealRV(adverts.IsStealRVEnabled);
  if (name == "REVENGE_RV_ENABLED") player.SetRevengeRV(adverts.IsRevengeRVEnabled);
}

void SystemEventHandler::ShopActions(const std::string& request, const std::string& productId) {
  const auto answer = [&](const std::string& text) { events->TriggerEvent("UI", "SET_DATA_TO", text); };
  if (request == "AMOUNT") answer(Format("PanelShop|AMOUNT|{}|{}", productId, ShopAmount(productId)));
  if (request == "RV_TIME") answer(Format("PanelShop|TIME|{}", Config<VortelMasterConfig>().timeEnergyReward));
  if (request == "PRICE") {
    const std::string price = MasterStore::Instance().PriceOf(productId);
    if (!price.empty()) answer(Format("PanelShop|PRICE|{}|{}", productId, price));
  }
  if (request == "DELIVER") StartRoutine(HandOutPurchasesSoon());
  if (request != "PURCHASE") return;
  const double since = Clock::ForegroundTime();
  MasterStore::Instance().Buy(productId, [self = Ref<SystemEventHandler>(this), productId, since](bool isPaid) {
    if (!self) return;
    if (Clock::ForegroundTime() - since > MasterStore::patience) {  // the player may be waiting for something else
      if (isPaid) self->StartRoutine(self->HandOutPurchasesSoon());
      return;
    }
    const bool isNew = isPaid && !MasterStore::Paid().empty();  // false for an order that was delivered before
    isNew ? self->HandOutPurchases() : self->AnswerPurchase(productId, false);
  });
}

void SystemEventHandler::AnswerPurchase(const std::string& productId, bool isPaid, int amount) {
  const char* const answer = isPaid ? "true" : "false";
  events->TriggerEvent("UI", "SET_DATA_TO", Format("PanelShop|PURCHASE|{}|{}|{}", productId, answer, amount));
}

// Delivers packs that were paid in an earlier session, or without a request of the shop. Waits until the clouds have
// opened, and until the loading cover is hidden: a delivery hides the cover, and the player could leave during a video.
Routine SystemEventHandler::HandOutPurchasesSoon() {
  const auto isBusy = [] {
    const Ref<NavBarManager> bar = NavBarManager::Instance();
    return (bar && bar->isInTransition()) || GSUIEventHandler::IsLoading();
  };
  while (isBusy()) co_await NextFrame();
  HandOutPurchases();
}

void SystemEventHandler::HandOutPurchases() {
  if (!GSUIEventHandler::HasPanel("PanelShop")) return;
  for (const auto& [productId, amount] : MasterStore::Paid()) {
    if (amount == 0) ShopActions("AMOUNT", productId);
    AnswerPurchase(productId, true, amount);
  }
}

// ---- adverts ----

std::function<void(bool)> SystemEventHandler::Reply(const Fields& fields) const {
  if (fields.size() == 2) {
    LogWarning("{}: the result of {} is not sent, since the command {} has no action", LogName(), fields[0], fields[1]);
  }
  if (fields.size() < 3) return [](bool) {};
  return [events = events, fields](bool result) {
    Fields reply = fields;
    reply.push_back(result ? "true" : "false");
    events->TriggerEvent(reply[1], reply[2], GSEvents::Rest(reply, 3));
  };
}

// Covers the screen until the video's reward is paid, so that the player cannot leave before.
void SystemEventHandler::PlayRVAD(const std::string& placement, std::function<void(bool)> onComplete) {
  MorvikTevla::OnRewardedVideoButtonShown(placement);
  const Ref<VortelAdsManager> adverts = VortelAdsManager::Instance();
  if (!adverts || !adverts->IsVideoReady()) return onComplete(false);
  const auto cover = [](const char* state) { GSEvents::Tower().TriggerEvent("UI", "LOADING_COVER", state); };
  cover("SHOW");
  const auto answered = [cover, onComplete = std::move(onComplete)](bool watched) {
    cover("HIDE");
    onComplete(watched);
  };
  adverts->ShowVideo(answered, placement);
}

void SystemEventHandler::PlayISAD(const std::string& placement, std::function<void(bool)> onComplete) {
  const Ref<VortelAdsManager> adverts = VortelAdsManager::Instance();
  if (!adverts || !MorvikTevla::IsInterstitialAvailable()) return onComplete(false);
  adverts->ShowInterstitial([onComplete] { onComplete(true); }, placement);
}

}  // namespace game
