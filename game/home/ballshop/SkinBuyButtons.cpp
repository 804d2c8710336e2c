/*
 * Runs the buttons that hand out balls and coins in the ball shop. A coin purchase or a watched
 * video normally leads to LotteryButton::BuySkin, which hides the button and has the shop start a
 * draw for the page. The coin button derives its price from a purchase count in Preferences, so
 * this count must be read before a price is charged or the count is raised. The video buttons
 * continue in a callback, which can arrive when the button no longer exists. SkinManager keeps the
 * delay between videos for balls, and the button shows it.
 */
#include "game/home/ballshop/SkinBuyButtons.h"

#include <algorithm>
#include <cmath>

#include "base/Text.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/common/helpers/Constants.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/TweenAnimation.h"
#include "game/home/ballshop/CasualUIManager.h"
#include "game/home/ballshop/RVSkin.h"
#include "game/home/ballshop/SkinButtonHolder.h"
#include "game/home/ballshop/SkinManager.h"
#include "game/parts/analytics/VortelAnalyticsManager.h"
#include "game/parts/texts/ClockText.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/ballskins/ChallengeManager.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/save/CurrencyManager.h"
#include "game/save/sections/SkinsData.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
RECORD_FIELDS(CurrencyData, m_SkinType, m_StartingPrice, m_IncreaseFactor)

static constexpr const char* priceFactorKey = Constants::ABTests::BuyButton::c_SKIN_PRICE_FACTOR;

// ---- SkinBuyButton ----

void SkinBuyButton::OnCreated() { buyButton_ = Get<Button>(); }

void SkinBuyButton::ActivateBuyButton(bool shown) { Object().SetActive(shown); }

// Until OnCreated has filled in `buyButton_`, visibility alone decides.
bool SkinBuyButton::IsOpen() const { return Object().IsActive() && (!buyButton_ || buyButton_->IsInteractable()); }

// Activation can run OnEnabled, where the video buttons hide themselves if no video is ready, so
// the activity is tested after ActivateBuyButton. The scale is set to 1 before the early return,
// which leaves a button with its own TweenAnimation at full size.
void SkinBuyButton::LaunchOpenAnimation() {
  openTween_.Stop();
  lockedTween_.Stop();
  Place().SetScale(1);
  ActivateBuyButton(true);
  const bool movesByItself = Get<TweenAnimation>() != nullptr;
  if (!Object().IsActive() || movesByItself) return;  // hidden without a video, or has its own animation
  Place().SetScale(0);
  openTween_ = Place().ScaleTo(1, 0.2f).Ease(Ease::InQuad).InRealTime().Play(this);
}

// Both tweens are finished first, so that quick repeated taps do not start a pulse from a
// half-grown size. A button that hides itself again on activation does not pulse.
void SkinBuyButton::LaunchLockedAnimation() {
  if (!Object().IsActive()) ActivateBuyButton(true);
  openTween_.Finish();
  lockedTween_.Finish();
  if (!Object().IsActive()) return;
  lockedTween_ = Place().ScaleTo(1.2f, 0.15f).BackAndForth(2).InRealTime().Play(this);
}

void SkinBuyButton::SetButtonInteractability(bool on) {
  if (buyButton_) buyButton_->SetInteractable(on);  // null until its page was open
}

// Asks for the cells of the shop page, not the database, so the result is also false while the
// page does not exist.
bool LotteryButton::HasPrize() const {
  const Ref<SkinManager> skins = SkinManager::Instance();
  return skins && !skins->GetLockedSkinByType(SkinType).empty();
}

// Does nothing without a locked ball, so the shop does not start a draw with no possible result.
// The mark on the current ball is removed before the draw starts.
void LotteryButton::BuySkin() {
  if (!HasPrize()) return;
  ActivateBuyButton(false);
  if (const Ref<SkinManager> skins = Expected<SkinManager>()) skins->StopSkinSelection();
  if (const Ref<CasualUIManager> shop = Expected<CasualUIManager>()) shop->StartSkinShopLottery(SkinType);
}

// ---- coins ----

int CurrencyData::PriceAfter(int purchases) const {
  constexpr double most = 1'000'000'000;
  // With a starting price of 300 and a factor of 0.5, three purchases give 1.5, rounded to 2, plus
  // 1, so the price is 900. Halves go to the even number in the default rounding mode: one
  // purchase gives 0.5, rounded to 0, and the price stays 300. A negative factor cannot push the
  // price below the starting price.
  const double steps = std::max(0.0, double{std::nearbyint(m_IncreaseFactor * static_cast<float>(purchases))}) + 1;
  // The limit is applied while the value is still a double, because converting a number too large
  // for int is undefined.
  return static_cast<int>(std::min(m_StartingPrice * steps, most));
}

void CurrencySkinBuyButton::OnCreated() {
  // Must come first, because it sets `buyButton_`, which is used below without a test.
  SkinBuyButton::OnCreated();
  // Saved before ShowWhetherEnough can recolour the text, otherwise the original colour would be
  // lost.
  if (buyButtonTxt) enoughColor_ = buyButtonTxt->Color();
  buyButton_->Clicked.Add(this, &CurrencySkinBuyButton::BuySkin);
  CurrencyManager::CurrencyChanged.Add(this, &CurrencySkinBuyButton::ShowWhetherEnough);
}

// Also runs on CurrencyChanged, so the colour follows the coins while the price stays the same.
// Having exactly the price counts as enough, as in BuySkin.
void CurrencySkinBuyButton::ShowWhetherEnough(int coins) {
  const Color missing = Color::Hex("FFA0AE");
  if (buyButtonTxt && buyButton_) buyButtonTxt->SetColor(coins < skinPrice_ ? missing : enoughColor_);
}

void CurrencySkinBuyButton::UpdatePrice() {
  UpdateSkinPrice();
  UpdateCurrencyButtonText();
}

void CurrencySkinBuyButton::UpdateSkinPrice() {
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  const int most = skins ? static_cast<int>(skins->Skins().size()) : 0;  // no player can have bought more
  // The clamp keeps a stored count that is negative or too large from distorting the price.
  // Without a database the count is 0 and the starting price applies.
  skinPriceFactorCount_ = std::clamp(Preferences::GetInt(priceFactorKey), 0, most);
  skinPrice_ = currencyData.PriceAfter(skinPriceFactorCount_);
}

void CurrencySkinBuyButton::UpdateCurrencyButtonText() {
  if (buyButtonTxt) buyButtonTxt->SetText(std::to_string(skinPrice_));
  ShowWhetherEnough(CurrencyManager::GetCurrency());
}

// Builds on the count that UpdateSkinPrice read last, so that method must have run earlier in the
// same purchase. UpdatePrice then reads the new count back and shows the next price.
void CurrencySkinBuyButton::IncreaseFactor() {
  Preferences::Set(priceFactorKey, skinPriceFactorCount_ + 1);
  UpdatePrice();
}

void CurrencySkinBuyButton::BuySkin() {
  const Ref<CasualUIManager> shop = CasualUIManager::Instance();
  // A running draw blocks another purchase, so a second tap cannot pay while the first ball is
  // still being drawn.
  if (!shop || shop->IsLotteryRunning() || !HasPrize()) return;
  UpdatePrice();  // the price is not set before the button is shown
  if (CurrencyManager::GetCurrency() < skinPrice_) {
    LaunchLockedAnimation();
    return shop->LaunchSkinShopCoinCounterLockedAnimation();
  }
  // A copy keeps the amount charged equal to the amount just compared with the coins, even if the
  // calls below refresh `skinPrice_`. With default values and 350 coins, the first purchase leaves
  // 50 and the next price is 600.
  const int price = skinPrice_;
  LotteryButton::BuySkin();
  CurrencyManager::AddCurrency(-price);
  IncreaseFactor();
}

void CurrencySkinBuyButton::UnlockRandomSkin() {
  if (!HasPrize()) return;
  // IncreaseFactor also needs the count that this call reads.
  UpdateSkinPrice();  // the price is not set before the button is shown
  LotteryButton::BuySkin();
  IncreaseFactor();
}

// ---- videos ----

static Ref<VortelAdsManager> AdsWithVideo() {
  // Null stands for both a missing ad manager and a video that is not ready, so callers need one
  // test.
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  return ads && ads->IsVideoReady() ? ads : nullptr;
}

void RVSkinBuyButton::OnCreated() {
  SkinBuyButton::OnCreated();
  buyButton_->Clicked.Add(this, &RVSkinBuyButton::ShowSkinVideo);
}

// Takes the state from SkinManager, since the delay can start or end while the button is hidden.
// UpdateRVTimer is called at once, so the time shown does not wait for the next update. The button
// is reported as shown just when a video is ready.
void RVSkinBuyButton::OnEnabled() {
  const Ref<SkinManager> skins = SkinManager::Instance();
  const bool waits = skins && skins->ShouldUpdateRVTimer;
  SetButtonInteractability(!waits);
  ChangeRVState(!waits);
  if (waits) skins->UpdateRVTimer();
  if (!AdsWithVideo()) return ActivateBuyButton(false);
  sdk::MorvikTevla::OnRewardedVideoButtonShown("SkinBuyRV");
}

bool RVSkinBuyButton::IsOpen() const { return Object().IsActive(); }

static void TrackRVSkin() {
  sdk::MorvikTevla::TrackCustomEventWithContext(Constants::ABTests::Skin::c_SKIN_TRACKING_ID);
}

// Counts a video that has ended after the shop was closed.
static void CountVideoForAnyBall() {
  TrackRVSkin();
  const Ref<CasualUIManager> shop = CasualUIManager::Instance();
  const Ref<SkinButtonHolder> ways = shop ? shop->GetSkinBuyButtonByType(ESkinType::RV) : nullptr;
  if (ways) return ways->LaunchSkinBuy();  // the shop is open again
  const Ref<SkinManager> skins = SkinManager::Instance();
  // Draws from the database, because the cells of the shop may be gone. The result is null if no
  // ball of this type is locked.
  auto* const skin = dynamic_cast<RVSkinData*>(SkinManager::GetRandomLockedSkinDataByType(ESkinType::RV));
  if (!skins || !skin) return;
  skins->LaunchRVTimer(true);
  skin->rVSawCount = Preferences::GetInt(SkinsData::RvCountKey(skin->m_ID)) + 1;
  Preferences::Set(SkinsData::RvCountKey(skin->m_ID), skin->rVSawCount);
  // If a ball costs 3 videos and 1 is stored, this video makes it 2 and is merely tracked. The
  // next one makes it 3 and unlocks the ball.
  if (skin->rVSawCount < skin->m_RVUnlockCount) return RVSkin::TrackVideo(*skin);
  skin->Unlock();
  Skin::TrackUnlock(*skin);
}

void RVSkinBuyButton::ShowSkinVideo() {
  if (const Ref<VortelAdsManager> ads = AdsWithVideo()) {
    ads->ShowVideo(
        [button = Ref<RVSkinBuyButton>(*this)](bool watched) {
          // The reference is empty if the button was destroyed during the video. The watched video
          // then still counts, through CountVideoForAnyBall.
          if (button) return button->OnRVEnd(watched);
          if (watched) CountVideoForAnyBall();
        },
        "SkinBuyRV");
  }
}

// A video that was not watched to the end draws no ball and starts no delay.
void RVSkinBuyButton::OnRVEnd(bool success) {
  if (!success) return;
  TrackRVSkin();
  BuySkin();
}

void RVSkinBuyButton::BuySkin() {
  LotteryButton::BuySkin();
  ChangeButtonState(false);
}

// Keeps the look of the button and the timer in SkinManager in step: a button that is not ready
// starts the delay from now, and a ready one stops the updates.
void RVSkinBuyButton::ChangeButtonState(bool isReady) {
  SetButtonInteractability(isReady);
  ChangeRVState(isReady);
  if (const Ref<SkinManager> skins = Expected<SkinManager>()) skins->LaunchRVTimer(!isReady);
}

void RVSkinBuyButton::ChangeRVState(bool isReady) {
  if (ready) ready->SetActive(isReady);
  if (waiting) waiting->SetActive(!isReady);
}

// Zero still counts as waiting. With a delay of 1800 seconds the button becomes ready at second
// 1801, when the remaining time is -1.
bool RVSkinBuyButton::CheckTimeLeft(double remaining) {
  if (remaining >= 0) return true;
  ChangeButtonState(true);
  return false;
}

void RVSkinBuyButton::UpdateBuyTimer(double remaining) {
  if (!CheckTimeLeft(remaining)) return;
  const int seconds = static_cast<int>(remaining), hours = seconds / 3600;
  // The hours are put in front from 3600 seconds on: 7200 gives the prefix "02:", and 3599 gives
  // none.
  if (rVTimeText) rVTimeText->SetText((hours > 0 ? Format("{:02}:", hours) : "") + ClockText(seconds));
}

void CurrencyRVBuyButton::OnCreated() {
  SkinBuyButton::OnCreated();
  buyButton_->Clicked.Add(this, &CurrencyRVBuyButton::IncreaseCoinOnRV);
}
void CurrencyRVBuyButton::OnEnabled() {
  // OnRVFinished may have left the button grey, so it is enabled again when it is shown.
  SetButtonInteractability(true);
  if (!AdsWithVideo()) ActivateBuyButton(false);
}
void CurrencyRVBuyButton::LaunchOpenAnimation() {
  SkinBuyButton::LaunchOpenAnimation();
  UpdateBuyText();
}
void CurrencyRVBuyButton::UpdateBuyText() {
  if (buyButtonTxt) buyButtonTxt->SetText("+" + std::to_string(currencyRvData.m_GainCurrency));
}

// Shared by both ends of a video, so coins and tracking are the same whether or not the button
// still exists.
static void PayForVideo(int gain) {
  CurrencyManager::AddCurrency(gain);
  VortelAnalyticsManager::Track("AddCurrencyInShopAfterRV",
                                {{"event_category", NameOf(ETrackingEventCategory::METAUSAGE)},
                                 {"event_name", "AddCurrency"},
                                 {"CurrencyAmount", gain},
                                 {"Action", "AddCurrencyInShopAfterRV"}});
}

void CurrencyRVBuyButton::IncreaseCoinOnRV() {
  if (const Ref<VortelAdsManager> ads = AdsWithVideo()) {
    ads->ShowVideo(
        [button = Ref<CurrencyRVBuyButton>(*this), gain = currencyRvData.m_GainCurrency](bool watched) {
          if (button) return button->OnRVFinished(watched);
          if (watched) PayForVideo(gain);
        },
        "CurrencyBuyRV");
  }
}

void CurrencyRVBuyButton::OnRVFinished(bool success) {
  // Comes before the test of `success`, so a cancelled video also greys the button if no other
  // video is ready.
  SetButtonInteractability(AdsWithVideo() != nullptr);  // until the next video is loaded
  if (!success) return;
  const int gain = currencyRvData.m_GainCurrency;
  PayForVideo(gain);
  if (const auto shop = Expected<CasualUIManager>()) shop->LaunchSkinShopCoinCounterRewardAnimation(Place(), gain);
}

// ---- achievements and chests ----

void AchievementSkinBuyButton::UpdateBuyButton(SkinData& skin) {
  const auto* const feat = dynamic_cast<const AchievementSkinData*>(&skin);
  if (!buyButtonTxt || !feat) return;
  // Set before the activation, because OnStart hides the button again unless this flag is true.
  hasToldFeat_ = true;
  ActivateBuyButton(true);
  buyButtonTxt->SetText(ChallengeManager::Describe(feat->achievementId));
}

void TrophyRoadBuyButton::LaunchOpenAnimation() {
  SkinBuyButton::LaunchOpenAnimation();
  if (buyButtonTxt) buyButtonTxt->SetText(LocalizationManager::GetString("TR_OPEN_CHEST"));
}

}  // namespace game
