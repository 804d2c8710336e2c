/*
 * Makes, keeps and hands out the objects of popups. Acquire takes a cached instance or loads the
 * template and copies it; Activate then moves the instance below the active root, and Retain
 * brings it back below the inactive cache root or destroys it. WarmOne fills the cache ahead of
 * time through the same Acquire and Retain. Definitions are told apart by their address, which
 * ties cache, warm targets and instances to the one catalog given to Initialize.
 */
#include "game/ui/popups/PopupInstances.h"

#include "base/Log.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Picture.h"
#include "game/ui/popups/PopupCatalog.h"
#include "game/ui/popups/PopupView.h"

namespace game {

void PopupInstances::Initialize(const PopupCatalog& popups, GameObject& host,
                                std::unique_ptr<IPopupPrefabLoader> templates) {
  // Only the address is kept, here and for each definition below, so the catalog must outlive this
  // object and its list must not change.
  catalog_ = &popups;
  loader_ = templates ? std::move(templates) : std::make_unique<ResourcesPopupPrefabLoader>();
  activeRoot_ = host.AddChild("Active");
  cacheRoot_ = host.AddChild("Cache");
  cacheRoot_->SetActive(false);
  for (const PopupDefinition& definition : popups.popups) {
    if (definition.prewarmCount > 0) warmTargets_[&definition] = definition.prewarmCount;
  }
}

// ---- new ones ----

PopupInstances::Acquired PopupInstances::Acquire(const PopupDefinition& definition, bool useCache) {
  if (useCache) {
    if (std::optional<PopupInstance> cached = TakeCached(definition)) return {true, std::move(cached)};
  }
  const std::string& path = definition.resourcesPath;
  // Loads go by path, so definitions with the same template share one that is under way. The time
  // is noted only at the first call; later calls find the entry and just ask whether it is done.
  if (!loads_.contains(path)) loads_[path] = {loader_->Load(path), Clock::RealTime()};
  const PrefabLoad& load = loads_[path];
  if (!load.Operation->IsDone()) {
    if (Clock::RealTime() - load.StartedAt < catalog_->operationTimeout) return {};
    // Without this the next request would find the old start time and fail at once.
    ForgetLoad(definition);
    return {true, {}, "Resources load timed out: " + path};
  }
  const Template prefab = load.Operation->Prefab();
  ForgetLoad(definition);
  if (prefab) {
    PopupInstance instance = Create(definition, prefab);
    if (instance.View) return {true, std::move(instance)};
    // Create has already hung the root below the cache root, where it would stay although nothing
    // refers to it.
    instance.Root->Destroy();
  }
  return {true, {}, "Resources prefab is missing or has no root PopupView: " + path};
}

void PopupInstances::ForgetLoad(const PopupDefinition& definition) { loads_.erase(definition.resourcesPath); }

// Several grounds on top of each other would make the picture behind them dark: those above tint it less.
static void PaintBackdrop(Drawing& backdrop, const PopupDefinition& definition, bool isAboveAnother) {
  if (definition.backdrop == PopupBackdrop::None) return;
  const bool opaque = definition.backdrop == PopupBackdrop::Opaque;
  // With an alpha of 0.6 the upper one gets 0.3, so both together cover 72 percent instead of 84.
  // An opaque ground ignores this.
  const float tint = definition.backdropColor.a * (isAboveAnother ? 0.5f : 1);
  const Color color = definition.backdropColor.WithAlpha(opaque ? 1 : tint);
  backdrop.SetPainter([color, opaque](Brush& brush, Vec2 size) {
    brush.Box({}, size, {.top = color, .bottom = color, .blurs = !opaque});
  });
}

// Where a popup's template lies: as large as the catalog wants it on this screen, and never below the banner.
class PopupArea : public Element {
 public:
  const PopupCatalog* catalog = nullptr;
  Ref<Rect> content;
  std::function<float()> bannerHeight;

 private:
  float Scale() const {
    const Vec2 screen = Canvas::ScreenSize(), made = catalog->referenceResolution;
    if (made.x <= 0 || made.y <= 0) return 1;
    const float match = catalog->matchWidthOrHeight;
    // Measured by the whole screen, not by this area, so that dialogs and fullscreen popups get
    // the same scale.
    return std::pow(screen.x / made.x, 1 - match) * std::pow(screen.y / made.y, match);
  }
  void Arranges(Vec2 size) override {
    const float banner = bannerHeight ? bannerHeight() : 0, scale = Scale();
    const Vec2 bottom{0.5f, 0};
    if (content->Place().Scale().x != scale) content->Place().SetScale(scale);
    // The size is divided by the scale because the scale multiplies it again. An area of 1080 x
    // 2400 with a banner of 150 and a scale of 1.25 gives 864 x 1800 units, which cover 1080 x
    // 2250 above the banner.
    content->SetLayout({bottom, bottom, bottom, {0, banner}, (size - Vec2{0, banner}) * (1 / scale)});
  }
};

static Rect& AddArea(Rect& parent, const PopupCatalog& catalog, const std::function<float()>& bannerHeight) {
  PopupArea& area = parent.AddChild<PopupArea>("Area", Layout::Fill());
  area.catalog = &catalog;
  area.bannerHeight = bannerHeight;
  area.content = area.Area().AddPanel("Content", Layout::Fill());
  return *area.content;
}

PopupInstance PopupInstances::Create(const PopupDefinition& definition, const Template& prefab) {
  GameObject& root = cacheRoot_->AddChild(definition.id);
  // Inactive before anything is added, and the copy is switched off as well; Activate changes only
  // the parent, not these states.
  root.SetActive(false);
  try {
    PopupInstance instance{.Definition = &definition, .Root = root};
    instance.Canvas = root.Add<engine::Canvas>();
    instance.Group = root.Add<engine::Group>();
    instance.Backdrop = instance.Canvas->Area().AddChild<Drawing>("Backdrop", Layout::Fill());
    instance.Backdrop->SetTakesTouches(definition.modal);
    const bool fullscreen = definition.presentation == PopupPresentation::Fullscreen;
    Rect& area = fullscreen ? AddArea(instance.Canvas->Area(), *catalog_, {})
                            : AddArea(instance.Canvas->SafeArea(), *catalog_, catalog_->bannerHeight);
    GameObject& copy = prefab.Copy(area.Place());
    copy.SetActive(false);
    instance.View = copy.Get<PopupView>();
    if (instance.View) instance.View->Initialize();
    return instance;
  } catch (...) {
    // The half-made root already hangs in the scene, so it has to go before the error travels on.
    root.Destroy();
    throw;
  }
}

// ---- closed ones ----

void PopupInstances::Activate(PopupInstance& instance, bool isAboveAnother) {
  PaintBackdrop(*instance.Backdrop, *instance.Definition, isAboveAnother);
  instance.Root->Place().SetParent(activeRoot_->Place(), Transform::Keep::Local);
}

std::optional<PopupInstance> PopupInstances::TakeCached(const PopupDefinition& definition) {
  // From the back, to get the one that was put away last. Entries whose root or view has been
  // destroyed meanwhile are thrown out on the way, and the search goes on.
  for (std::size_t i = cache_.size(); i-- > 0;) {
    if (cache_[i].Definition != &definition) continue;
    const PopupInstance instance = cache_[i];
    cache_.erase(cache_.begin() + static_cast<std::ptrdiff_t>(i));
    if (instance.IsThere()) return instance;
    if (instance.Root) instance.Root->Destroy();
  }
  return {};
}

int PopupInstances::CountCached(const PopupDefinition& definition) const {
  return static_cast<int>(std::ranges::count(cache_, &definition, &PopupInstance::Definition));
}

void PopupInstances::Retain(PopupInstance instance) {
  const PopupDefinition& definition = *instance.Definition;
  const bool keeps = definition.cachePolicy != PopupCachePolicy::DestroyOnClose;
  if (!keeps || CountCached(definition) >= definition.maxCachedInstances) return instance.Root->Destroy();
  instance.Root->Place().SetParent(cacheRoot_->Place(), Transform::Keep::Local);
  cache_.push_back(instance);
  // This can push out the instance just added, for example when the catalog's limit is 0.
  Trim();
}

void PopupInstances::Trim() {
  const auto canGo = [](const PopupInstance& one) {
    return one.Definition->cachePolicy != PopupCachePolicy::KeepResident;
  };
  // A negative limit counts as 0; otherwise the loop would go on with nothing left to remove, and
  // `oldest` would point past the end.
  while (std::ranges::count_if(cache_, canGo) > std::max(catalog_->maxCachedInstances, 0)) {
    const auto oldest = std::ranges::find_if(cache_, canGo);
    // Copied first, since erasing makes `oldest` invalid.
    const Ref<GameObject> root = oldest->Root;
    cache_.erase(oldest);
    if (root) root->Destroy();
  }
}

void PopupInstances::Clear() {
  // The cache is emptied before the first object is destroyed, so whatever that sets off finds no
  // dying instances in it.
  for (const PopupInstance& instance : std::exchange(cache_, {})) {
    if (instance.Root) instance.Root->Destroy();
  }
}

// ---- ahead of the first request ----

void PopupInstances::Prewarm(const PopupDefinition& definition, int count) {
  const bool keeps = definition.cachePolicy != PopupCachePolicy::DestroyOnClose;
  if (count < 0 || count > definition.maxCachedInstances || !keeps) {
    throw std::invalid_argument("Prewarm count must fit the popup's cache policy.");
  }
  // Replaces an earlier target and makes nothing yet. A count of 0 is dropped by the next WarmOne.
  warmTargets_[&definition] = count;
}

void PopupInstances::WarmOne(const std::function<int(const PopupDefinition&)>& countOpen) {
  while (!warmTargets_.empty()) {
    const auto [definition, target] = *warmTargets_.begin();
    // Open ones count too, as they may come back to the cache. With a target of 3 and one open,
    // this call makes the second, and the next one the third as the last.
    const int have = CountCached(*definition) + countOpen(*definition);
    if (have < target) return Warm(*definition, have + 1 >= target);
    warmTargets_.erase(definition);
  }
}

void PopupInstances::Warm(const PopupDefinition& definition, bool isLast) {
  try {
    // Past the cache, since an instance taken from there would only be put back and the number
    // would not grow.
    const Acquired made = Acquire(definition, false);
    // The target stays, so a later WarmOne asks for the same load again.
    if (!made.ready) return;
    if (made.instance) Retain(*made.instance);
    if (!made.instance) LogWarning("{}", made.error);
    // A failure ends the warming of this popup, or the same template would be tried and logged
    // again and again.
    if (!made.instance || isLast) warmTargets_.erase(&definition);
  } catch (...) {
    warmTargets_.erase(&definition);
    LogException("popup " + definition.id);
  }
}

}  // namespace game
