/*
 * Turns popup templates into instances and keeps closed ones for reuse. TryAcquire looks in the
 * cache first, then polls a shared load of the template and copies it below the inactive cache
 * root. Activate moves an instance to the active root, and Retain brings it back or destroys it.
 * Prewarming takes the same path from TryAcquire to Retain without showing anything. Templates
 * stay loaded as long as a popup that uses their path is cached, in use or, if the caller wishes,
 * still to be prewarmed.
 */
#include "game/parts/popups/PopupInstances.h"

#include "base/Log.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Picture.h"
#include "game/parts/popups/PopupCatalog.h"
#include "game/parts/popups/PopupView.h"

namespace game {

void PopupInstances::Initialize(const PopupCatalog& popups, GameObject& host,
                                std::unique_ptr<IPopupPrefabLoader> templates, CountInUse countInUse) {
  catalog_ = &popups;
  countInUse_ = std::move(countInUse);
  loader_ = templates ? std::move(templates) : std::make_unique<ResourcesPopupPrefabLoader>();
  GameObject& canvas = host.AddChild("PopupCanvas");
  activeRoot_ = canvas.AddChild("Active");
  cacheRoot_ = canvas.AddChild("Cache");
  // Whatever is parked below this object stays inactive, whatever its own setting.
  cacheRoot_->SetActive(false);
  for (const PopupDefinition& definition : popups.popups) {
    if (definition.prewarmCount > 0) warmTargets_[&definition] = definition.prewarmCount;
  }
}

// ---- new instances ----

PopupInstances::Acquired PopupInstances::TryAcquire(const PopupDefinition& definition, bool useCache) {
  if (useCache) {
    if (std::optional<PopupInstance> cached = TakeCached(definition)) return {true, std::move(cached)};
  }
  const std::string& path = definition.resourcesPath;
  // The load is stored by path, so later calls poll the same one, and popups that share a template
  // share its load.
  if (!loads_.contains(path)) loads_[path] = {loader_->Load(path), Clock::ForegroundTime()};
  const PrefabLoad& load = loads_[path];
  if (load.Operation && !load.Operation->IsDone()) {
    if (Clock::ForegroundTime() - load.StartedAt < catalog_->operationTimeout) return {};
    // Forgets the slow load, so that the next request for this path starts a new one with a new
    // time limit.
    loads_.erase(path);
    return {true, {}, "Resources load timed out: " + path};
  }
  if (const Template prefab = load.Operation ? load.Operation->Prefab() : Template()) {
    PopupInstance instance = CreateInstance(definition, prefab);
    if (instance.View) return {true, std::move(instance)};
    // The copy has no PopupView and is useless. The load is dropped below as well, so a later
    // request tries the path afresh.
    instance.Root->Destroy();
  }
  loads_.erase(path);
  return {true, {}, "Resources prefab is missing or has no root PopupView: " + path};
}

void PopupInstances::DropUnusedLoads(bool keepsForPrewarming) {
  const auto isNeeded = [&](const PopupDefinition& one) {
    return CountCached(one) + countInUse_(one) > 0 || (keepsForPrewarming && warmTargets_.contains(&one));
  };
  std::erase_if(loads_, [&](const auto& load) {
    // Looks at all definitions with this path, since a template must stay while just one of
    // several popups that share it needs it.
    const auto needsIt = [&](const PopupDefinition& one) { return one.resourcesPath == load.first && isNeeded(one); };
    return std::ranges::none_of(catalog_->popups, needsIt);
  });
}

static void PaintBackdrop(Drawing& backdrop, const PopupDefinition& definition, float dimming) {
  if (definition.backdrop == PopupBackdrop::None) return;
  const bool opaque = definition.backdrop == PopupBackdrop::Opaque;
  // Only a Dimmed backdrop follows `dimming`: an alpha of 0.6 with a factor of 0.5 is painted at
  // 0.3, while Opaque stays at 1.
  const Color color = definition.backdropColor.WithAlpha(opaque ? 1 : definition.backdropColor.a * dimming);
  backdrop.SetPainter([color, opaque](Brush& brush, Vec2 size) {
    brush.Box({}, size, {.top = color, .bottom = color, .blurs = !opaque});
  });
}

// Parent of a popup's template. Has the size that the catalog gives for this screen, and ends above the banner.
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
    return std::pow(screen.x / made.x, 1 - match) * std::pow(screen.y / made.y, match);
  }
  void Arranges(Vec2 size) override {
    const float banner = bannerHeight ? bannerHeight() : 0, scale = Scale();
    const Vec2 bottom{0.5f, 0};
    if (content->Place().Scale().x != scale) content->Place().SetScale(scale);
    // Divides by the scale, so that the scaled content again fills the space above the banner.
    // With a scale of 1.25, a size of 1080 x 2400 and a banner of 150, the content measures 864 x
    // 1800 and covers 1080 x 2250.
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

PopupInstance PopupInstances::CreateInstance(const PopupDefinition& definition, const Template& prefab) {
  GameObject& root = cacheRoot_->AddChild(definition.id);
  // Stays inactive until the caller of Activate switches it on, so the view can be prepared before
  // it appears.
  root.SetActive(false);
  try {
    PopupInstance instance{.Definition = &definition, .Root = root};
    instance.Canvas = root.Add<engine::Canvas>();
    instance.Group = root.Add<engine::Group>();
    instance.Backdrop = instance.Canvas->Area().AddChild<Drawing>("Backdrop", Layout::Fill());
    instance.Backdrop->SetTakesTouches(definition.modal);
    instance.Backdrop->Object().Add<engine::Group>();
    const bool fullscreen = definition.presentation == PopupPresentation::Fullscreen;
    Rect& area = fullscreen ? AddArea(instance.Canvas->Area(), *catalog_, {})
                            : AddArea(instance.Canvas->SafeArea(), *catalog_, catalog_->bannerHeight);
    GameObject& copy = prefab.Copy(area.Place());
    copy.SetActive(false);
    instance.View = copy.Get<PopupView>();
    if (!instance.View) return instance;  // the template is no popup
    for (const Ref<engine::Canvas>& inner : copy.FindAllBelow<engine::Canvas>()) inner->SetOrder({});
    const Ref<Rect> place = copy.Get<Rect>();
    // A popup without an area gets one later. That area fills its parent by default.
    if (fullscreen && place) place->SetLayout(Layout::Fill());
    instance.View->Initialize();
    return instance;
  } catch (...) {
    // Removes the half-built objects, which nobody else knows of yet, before the caller handles
    // the exception.
    root.Destroy();
    throw;
  }
}

// ---- closed popups ----

void PopupInstances::Activate(PopupInstance& instance, float dimming) {
  PaintBackdrop(*instance.Backdrop, *instance.Definition, dimming);
  const Ref<Group> ground = instance.Backdrop->Get<Group>();
  // A reused instance may have faded its backdrop to 0 while it closed. The fade must stop before
  // the alpha is set back, or it could go on and clear the backdrop again.
  StopTweens(ground);
  ground->SetAlpha(1);
  instance.Root->Place().SetParent(activeRoot_->Place(), Transform::Keep::Local);
}

std::optional<PopupInstance> PopupInstances::TakeCached(const PopupDefinition& definition) {
  // Searches from the back, where the most recently used instances are. Entries whose objects have
  // been destroyed meanwhile are removed on the way, and the search goes on.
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
  // The instance itself is not in the cache yet: with a limit of 1 it is kept if none of its kind
  // is cached, and destroyed if there is one.
  if (!keeps || CountCached(definition) >= definition.maxCachedInstances) return instance.Root->Destroy();
  instance.Root->Place().SetParent(cacheRoot_->Place(), Transform::Keep::Local);
  instance.LastUsed = NextNumber();
  cache_.push_back(instance);
  TrimCache();
}

void PopupInstances::TrimCache() {
  const auto canGo = [](const PopupInstance& one) {
    return one.Definition->cachePolicy != PopupCachePolicy::KeepResident;
  };
  // Residents count neither towards the limit nor as candidates. Retain appends at the back, so
  // the first match is the one unused for longest: with a limit of 8 and nine such instances, that
  // one goes.
  while (std::ranges::count_if(cache_, canGo) > std::max(catalog_->maxCachedInstances, 0)) {
    const auto oldest = std::ranges::find_if(cache_, canGo);
    const Ref<GameObject> root = oldest->Root;
    cache_.erase(oldest);
    if (root) root->Destroy();
  }
}

void PopupInstances::ClearCache(bool keepsForPrewarming) {
  // The cache is emptied before anything is destroyed, so code that runs during destruction does
  // not find these instances.
  for (const PopupInstance& instance : std::exchange(cache_, {})) {
    if (instance.Root) instance.Root->Destroy();
  }
  DropUnusedLoads(keepsForPrewarming);
}

// ---- before the first request ----

void PopupInstances::Prewarm(const PopupDefinition& definition, int count) {
  const bool keeps = definition.cachePolicy != PopupCachePolicy::DestroyOnClose;
  // Retain would destroy instances beyond this limit, and the target could never be reached. A
  // count of 0 is allowed and withdraws an earlier target.
  if (count < 0 || count > definition.maxCachedInstances || !keeps) {
    throw std::invalid_argument("Prewarm count must fit the popup's cache policy.");
  }
  if (count > 0) warmTargets_[&definition] = count;
  if (count == 0) warmTargets_.erase(&definition);
}

void PopupInstances::WarmOneInstance() {
  for (const auto& [definition, target] : warmTargets_) {
    const int have = CountCached(*definition) + countInUse_(*definition);
    // Handles one kind per call, and must return at once because Warm may erase the entry that the
    // loop stands on. With a target of 2 and one instance present, the next is the last. While a
    // template still loads, the kinds after it wait.
    if (have < target) return Warm(*definition, have + 1 >= target);
  }
}

void PopupInstances::Warm(const PopupDefinition& definition, bool isLast) {
  try {
    // Bypasses the cache. Otherwise a cached instance would be taken out and put back, and their
    // number would not grow.
    const Acquired made = TryAcquire(definition, false);
    if (!made.ready) return;
    if (made.instance) Retain(*made.instance);
    if (!made.instance) LogWarning("[Popups] {}", made.error);
    const bool isResident = definition.cachePolicy == PopupCachePolicy::KeepResident;
    const bool isFull =
        // Another instance would remove one that is cached already.
        !isResident && CountCached(definition) >= catalog_->maxCachedInstances;
    // A failure also ends the warming of this kind, so the same error is not repeated in later
    // frames.
    if (!made.instance || isLast || isFull) warmTargets_.erase(&definition);
  } catch (...) {
    warmTargets_.erase(&definition);
    LogException("popup " + definition.id);
  }
  DropUnusedLoads(true);
}

}  // namespace game
