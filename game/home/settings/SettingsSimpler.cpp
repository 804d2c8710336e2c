#include "game/home/settings/SettingsSimpler.h"

#include <map>
#include <utility>

#include "base/Text.h"
#include "engine/platform/Device.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Group.h"
#include "engine/ui/Slider.h"
#include "game/common/config/SoundConfigs.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupView.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/sound/SoundController.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/parts/widgets/Parts.h"
#include "game/run/tower/Base.h"
#include "sdk/analytics/AnalyticsUserIdHelper.h"
#include "sdk/facade/MorvikTevla.h"
#include "server/core/INakamaApiService.h"

namespace game {
constexpr float ANIM_MAIN_PANEL_APPEAR_TIME = 0.5f, ANIM_OVERSHOOT = 2;
constexpr const char* SUPPORT_EMAIL = "support@example.com";
constexpr const char* SUPPORT_SUBJECT = "Spin Drop Support Request";

// Returns an id that is short enough to read out, and long enough to find a player.
static std::string ShortPlayerId() {
  const auto account = server::INakamaApiService::OfSignedInPlayer();
  const std::string id = account ? account->UserId() : sdk::AnalyticsUserIdHelper::GetUserId();
  // The beginning of an account's id is its time of creation, which many accounts share.
  return LocalizationManager::Capitals(account ? id.substr(id.rfind('-') + 1) : id.substr(0, id.find('-')));
}

// Enables the switch while the popup opens. All other controls are disabled until the popup is open.
static void LetWorkWhileOpening(Toggle& toggle) {
  Ref<Group> group = toggle.Get<Group>();
  if (!group) group = toggle.Object().Add<Group>();
  group->SetStaysInteractable(true);
}

void SettingsSimpler::Initialize(PopupView& owner) {
  popup_ = owner;
  if (std::exchange(initialized_, true)) return;
  if (soundButton) soundButton->Changed.Add(this, &SettingsSimpler::OnSound);
  if (hapticsButton) {
    hapticsButton->Changed.Add(this, &SettingsSimpler::OnHaptics);
    LetWorkWhileOpening(*hapticsButton);
  }
  if (profileButton) profileButton->Clicked.Add(this, &SettingsSimpler::OnProfile);
  if (gdprButton) gdprButton->Clicked.Add(this, &SettingsSimpler::OnPrivacy);
  if (needHelpButton) needHelpButton->Clicked.Add(this, &SettingsSimpler::OnHelp);
  if (closeButton) closeButton->Clicked.Add(this, &SettingsSimpler::OnClose);
  if (versionLabel) versionLabel->SetText("v" + Device::AppVersion());
  if (soundRow) soundPlace_ = soundRow->Position();
  if (hapticsRow) hapticsPlace_ = hapticsRow->Position();
  if (const Ref<Rect> panel = Get<Rect>()) size_ = panel->GetLayout().size;
}

// Hides the switches that the configuration removes. A switch stays if the player has turned off a setting that is on
// by default. A single switch takes the first place.
void SettingsSimpler::OfferSwitches() {
  const SoundConfig& sound = Config<SoundConfig>();
  const HapticConfig& haptics = Config<HapticConfig>();
  const bool hasSound = sound.IsEnabled || (sound.IsOn && !SoundController::IsSoundEnabled());
  const bool hasHaptics = haptics.IsEnabled || (haptics.ON && !TapticManager::HapticsEnabled());
  if (soundRow) soundRow->Object().SetActive(hasSound);
  if (hapticsRow) hapticsRow->Object().SetActive(hasHaptics);
  if (!soundRow || !hapticsRow) return;
  hapticsRow->SetPosition(hasSound ? hapticsPlace_ : soundPlace_);
  const float row = soundPlace_.y - hapticsPlace_.y, missing = static_cast<float>(2 - hasSound - hasHaptics);
  if (const Ref<Rect> panel = Get<Rect>()) panel->SetSize({size_.x, size_.y - missing * row});
}

void SettingsSimpler::Prepare() {
  OfferSwitches();
  if (playerId) playerId->SetText("ID " + ShortPlayerId());
  if (soundButton) soundButton->SetOn(SoundController::IsSoundEnabled());
  if (hapticsButton) hapticsButton->SetOn(TapticManager::HapticsEnabled());
  ShowIcons();
}

void SettingsSimpler::ShowIcons() {
  const bool sound = SoundController::IsSoundEnabled(), haptics = TapticManager::HapticsEnabled();
  if (soundIcon) soundIcon->SetSprite(sound ? soundIconEnabled : soundIconDisabled);
  if (hapticsIcon) hapticsIcon->SetSprite(haptics ? hapticsIconEnabled : hapticsIconDisabled);
}

void SettingsSimpler::Open(std::function<void()> opened) {
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Swoosh);  // the sound of every popup that grows
  Place().SetScale({0, 0, 1});
  Sequence steps;
  steps.Then(Place().ScaleTo(1, ANIM_MAIN_PANEL_APPEAR_TIME).Ease(Ease::OutBack, ANIM_OVERSHOOT));
  steps.Call([this] { SwitchOn(); });
  steps.Call(std::move(opened));
  steps.InRealTime().Play(this);
}

// Enables all controls, which the scene may have disabled.
void SettingsSimpler::SwitchOn() {
  if (soundButton) soundButton->SetInteractable(true);
  for (const Ref<Button>& button : {closeButton, profileButton, gdprButton, needHelpButton})
    SetInteractable(button, true);
}

void SettingsSimpler::Release() {
  StopTweens(this);
  Place().SetScale(1);
  for (const Ref<Button>& button : Object().FindAllBelow<Button>()) button->Place().SetScale(1);
}

void SettingsSimpler::OnSound(bool on) {
  SoundController::SetSoundEnabled(on);
  SoundController::ApplyVolume();
  ShowIcons();
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Select);
}
void SettingsSimpler::OnHaptics(bool on) {
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Select);
  TapticManager::SetHapticsEnabled(on);
  ShowIcons();
}
// Opens the profile, even if the configuration hides it on the map: the player needs it to sign in, sign out and delete
// the account.
void SettingsSimpler::OnProfile() { GamePopupRequests::ShowAbove(GamePopupRequests::PlayerProfile); }
void SettingsSimpler::OnPrivacy() { sdk::MorvikTevla::ShowGDPRSettings(); }
void SettingsSimpler::OnClose() { popup_->RequestClose(); }

// ---- support ----

static std::string EscapeForUrl(const std::string& text) {
  std::string escaped;
  for (const char letter : text) {
    const auto byte = static_cast<unsigned char>(letter);
    const bool isPlain = std::isalnum(byte) || std::string_view("-_.~").find(letter) != std::string_view::npos;
    escaped += isPlain ? std::string(1, letter) : Format("%{:02X}", byte);
  }
  return escaped;
}

// Returns the English name of the language, for the support team.
static std::string LanguageName() {
  static const std::map<std::string, const char*> names = {
      {"af", "Afrikaans"},  {"ar", "Arabic"},     {"be", "Belarusian"}, {"bg", "Bulgarian"}, {"ca", "Catalan"},
      {"cs", "Czech"},      {"da", "Danish"},     {"de", "German"},     {"el", "Greek"},     {"en", "English"},
      {"es", "Spanish"},    {"et", "Estonian"},   {"eu", "Basque"},     {"fi", "Finnish"},   {"fo", "Faroese"},
      {"fr", "French"},     {"he", "Hebrew"},     {"hi", "Hindi"},      {"hr", "Croatian"},  {"hu", "Hungarian"},
      {"id", "Indonesian"}, {"in", "Indonesian"}, {"is", "Icelandic"},  {"it", "Italian"},   {"iw", "Hebrew"},
      {"ja", "Japanese"},   {"ko", "Korean"},     {"lt", "Lithuanian"}, {"lv", "Latvian"},   {"nb", "Norwegian"},
      {"nl", "Dutch"},      {"nn", "Norwegian"},  {"no", "Norwegian"},  {"pl", "Polish"},    {"pt", "Portuguese"},
      {"ro", "Romanian"},   {"ru", "Russian"},    {"sk", "Slovak"},     {"sl", "Slovenian"}, {"sr", "Serbian"},
      {"sv", "Swedish"},    {"th", "Thai"},       {"tr", "Turkish"},    {"uk", "Ukrainian"}, {"vi", "Vietnamese"},
      {"zh", "Chinese"}};  // some phones use the old codes in and iw
  const std::string locale = Device::Language();
  const auto found = names.find(locale.substr(0, locale.find('_')));
  return found == names.end() ? locale : found->second;
}

static const char* NetworkName() {
  if (!Device::IsOnline()) return "Offline";
  return Device::IsOnMobileData() ? "Cellular" : "Wifi";
}

static std::string DescribeDevice() {
  const Vec2 screen = Device::ScreenSize();
  return Format("{} ({})\n{}x{} {}\n{} {}\n", Device::Model(), Device::SystemName(), RoundToInt(screen.x),
                RoundToInt(screen.y), LanguageName(), Device::AppVersion(), NetworkName());
}

static std::string DescribePlayer() {
  std::string text = Format("Last completed level: {}\nPlayer ID: {}\n", Base::currentLevel(),
                            sdk::AnalyticsUserIdHelper::GetUserId());
  const auto account = server::INakamaApiService::OfSignedInPlayer();
  if (account && !account->UserId().empty()) text += "Account ID: " + account->UserId() + "\n";
  return text + "Co: " + sdk::MorvikTevla::GetPlayerCohortName();
}

std::string SettingsSimpler::SupportMail() {
  const std::string body = Format("{}\n\n\n\n-- {} --\n", LocalizationManager::GetString("SUPPORT_MAIL_WRITE"),
                                  LocalizationManager::GetString("SUPPORT_MAIL_KEEP")) +
                           DescribeDevice() + DescribePlayer();
  return Format("mailto:{}?subject={}&body={}", SUPPORT_EMAIL, EscapeForUrl(SUPPORT_SUBJECT), EscapeForUrl(body));
}
void SettingsSimpler::OnHelp() { Device::OpenUrl(SupportMail()); }

}  // namespace game
