#include "engine/scene/Components.h"

#include <cxxabi.h>

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <typeindex>
#include <unordered_map>

#include "base/Errors.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/Scene.h"

namespace engine {
using detail::Cast;
using detail::ComponentClass;
using detail::Found;

namespace {
struct Entry {
  int late;
  std::uint64_t order;
  Component* component;
  auto operator<=>(const Entry&) const = default;
};
void Insert(std::vector<Entry>& entries, const Entry& entry) {
  entries.insert(std::upper_bound(entries.begin(), entries.end(), entry), entry);
}
}  // namespace

struct detail::ComponentClass {
  std::size_t number;
  std::string name;
  unsigned char callbacks = 0xff;  // callbacks that the class may override; the empty base versions clear their bits
  std::vector<Entry> awake;        // each component knows its index
  bool sorted = true;              // in creation order; only searches need it
  std::size_t searches = 0;        // how many entries of `searches` know this class
};

namespace {
// A class or interface that was searched for, and which component classes match it.
struct Search {
  struct Answer {
    ComponentClass* kind = nullptr;  // null: not tested yet
    bool fits = false;
    std::ptrdiff_t offset = 0;  // distance from the component to the interface; equal in all components of a class
    Found Of(Component* component) const { return {component, reinterpret_cast<char*>(component) + offset}; }
  };
  Cast cast;
  std::vector<Answer> answers;  // indexed by the number of the class
  std::vector<Answer> fitting;

  const Answer& Ask(ComponentClass& kind, Component& example) {
    if (answers.size() <= kind.number) answers.resize(kind.number + 1);
    Answer& answer = answers[kind.number];
    if (answer.kind) return answer;
    answer.kind = &kind;
    if (void* found = cast(example)) {
      answer.fits = true;
      answer.offset = static_cast<char*>(found) - reinterpret_cast<char*>(&example);
      fitting.push_back(answer);
    }
    return answer;
  }
};

struct CallbackList {
  std::vector<Entry> entries;
  std::vector<Entry> arrivals;
};

// The exception of a component's latest call of a frame callback.
struct Failure {
  std::string text;
  double realTime = 0;
};

struct State {
  std::unordered_map<std::type_index, std::unique_ptr<ComponentClass>> classes;
  std::unordered_map<Cast, Search*> searchFor;
  Search* latest = nullptr;  // the latest search: a loop over many objects repeats it
  std::vector<std::unique_ptr<Search>> searches;
  std::uint64_t registered = 0;

  CallbackList step, frame, late;
  std::vector<Component*> starting;
  std::map<std::pair<std::uint64_t, Components::Callback>, Failure> failures;  // the key contains the component's order
  std::vector<std::pair<Entry, Found>> found;                                  // used by All
  bool sleepers = false;  // some lists contain components that have fallen asleep
};
State& Now() {
  static State& state = *new State;  // outlives static objects
  return state;
}

CallbackList& ListOf(Components::Callback callback) {
  State& now = Now();
  if (callback == Components::Callback::PhysicsStep) return now.step;
  return callback == Components::Callback::Frame ? now.frame : now.late;
}

std::string ReadableName(const char* mangled) {
  int status = 0;
  const std::unique_ptr<char, void (*)(void*)> text(abi::__cxa_demangle(mangled, nullptr, nullptr, &status), std::free);
  const std::string name = text ? text.get() : mangled;
  const std::size_t scope = name.rfind("::", name.find('<'));
  return scope == std::string::npos ? name : name.substr(scope + 2);
}

Search& SearchFor(Cast cast) {
  State& now = Now();
  if (now.latest && now.latest->cast == cast) return *now.latest;
  Search*& search = now.searchFor[cast];
  if (search) return *(now.latest = search);
  search = now.searches.emplace_back(std::make_unique<Search>()).get();
  search->cast = cast;
  for (const auto& [type, kind] : now.classes) {
    if (kind->awake.empty()) continue;  // tested when its first component wakes up
    search->Ask(*kind, *kind->awake.front().component);
    kind->searches = now.searches.size();
  }
  return *search;
}
}  // namespace

void Components::Register(Component& component) {
  State& now = Now();
  std::unique_ptr<ComponentClass>& kind = now.classes[typeid(component)];
  if (!kind) {
    kind = std::make_unique<ComponentClass>();
    kind->number = now.classes.size() - 1;
    kind->name = ReadableName(typeid(component).name());
  }
  component.class_ = kind.get();
  component.order_ = ++now.registered;
}

const std::string& Components::ClassName(const Component& component) {
  static const std::string unknown = "Component";
  return component.class_ ? component.class_->name : unknown;
}

void Components::Add(Component& component) {
  constexpr int sceneShift = 40;
  constexpr std::uint64_t inScene = (std::uint64_t{1} << sceneShift) - 1;
  component.order_ = component.Object().HomeScene().number_ << sceneShift | (component.order_ & inScene);

  ComponentClass& kind = *component.class_;
  kind.sorted = kind.sorted && (kind.awake.empty() || kind.awake.back().order < component.order_);
  component.index_ = kind.awake.size();
  kind.awake.push_back({0, component.order_, &component});
  for (const State& now = Now(); kind.searches < now.searches.size(); ++kind.searches) {
    now.searches[kind.searches]->Ask(kind, component);
  }
  if (!component.started_) Now().starting.push_back(&component);
  for (const Callback callback : {Callback::PhysicsStep, Callback::Frame, Callback::LateFrame}) {
    Join(callback, component);
  }
}

void Components::Join(Callback callback, Component& component) {
  const auto bit = static_cast<unsigned char>(callback);
  if (!(component.class_->callbacks & bit) || component.listed_ & bit) return;
  component.listed_ |= bit;
  const int late = callback == Callback::LateFrame ? component.LateOrder() : 0;
  ListOf(callback).arrivals.push_back({late, component.order_, &component});
}

void Components::Remove(Component& component) {
  ComponentClass& kind = *component.class_;
  const Entry last = kind.awake.back();
  kind.awake.pop_back();
  if (last.component != &component) {
    kind.awake[component.index_] = last;
    last.component->index_ = component.index_;
    kind.sorted = false;
  }
  Now().sleepers = true;
}

void Components::Sort(ComponentClass& kind) {
  if (kind.sorted) return;
  std::ranges::sort(kind.awake);
  for (std::size_t i = 0; i < kind.awake.size(); ++i) kind.awake[i].component->index_ = i;
  kind.sorted = true;
}

Found Components::FirstOf(const Parts& parts, Cast cast) {
  Search& search = SearchFor(cast);
  for (const auto& part : parts) {
    const Search::Answer& answer = search.Ask(*part->class_, *part);
    if (answer.fits) return answer.Of(part.get());
  }
  return {};
}

void Components::AddAllOf(const Parts& parts, Cast cast, std::vector<Found>& all) {
  Search& search = SearchFor(cast);
  for (const auto& part : parts) {
    const Search::Answer& answer = search.Ask(*part->class_, *part);
    if (answer.fits) all.push_back(answer.Of(part.get()));
  }
}

Found Components::First(Cast cast) {
  const Entry* first = nullptr;
  const Search::Answer* answer = nullptr;
  for (const Search::Answer& fitting : SearchFor(cast).fitting) {
    Sort(*fitting.kind);
    const std::vector<Entry>& awake = fitting.kind->awake;
    if (awake.empty() || (first && *first < awake.front())) continue;
    first = &awake.front();
    answer = &fitting;
  }
  return first ? answer->Of(first->component) : Found();
}

std::vector<Found> Components::All(Cast cast) {
  const std::vector<Search::Answer>& fitting = SearchFor(cast).fitting;
  std::vector<std::pair<Entry, Found>>& all = Now().found;
  all.clear();
  for (const Search::Answer& answer : fitting) {
    Sort(*answer.kind);
    for (const Entry& entry : answer.kind->awake) all.emplace_back(entry, answer.Of(entry.component));
  }
  if (fitting.size() > 1) std::ranges::sort(all, {}, &std::pair<Entry, Found>::first);
  std::vector<Found> found(all.size());
  std::ranges::transform(all, found.begin(), &std::pair<Entry, Found>::second);
  return found;
}

std::vector<Component*> Components::Awake() {
  std::vector<Component*> all;
  for (const Found& found : All([](Component& component) -> void* { return &component; })) {
    all.push_back(found.component);
  }
  return all;
}

void Components::RunStarts() {
  std::vector<Component*>& starting = Now().starting;
  for (std::size_t i = 0; i < starting.size(); ++i) {  // includes components created by an OnStart
    Component& component = *starting[i];
    if (!component.awake_ || component.started_) continue;
    component.started_ = true;
    Lifecycle::Guard(component, [&] { component.OnStart(); });
  }
  starting.clear();
}

// Call inside a catch block. Logs an error that repeats in each frame only once, so that it does not hide other errors.
static void LogFailure(const Component& component, std::uint64_t order, Components::Callback callback) {
  constexpr double pause = 1;  // seconds; the same error after a longer pause is logged again
  const double now = Clock::RealTime();
  auto& failures = Now().failures;
  std::erase_if(failures, [now](const auto& failure) { return failure.second.realTime < now - pause; });
  const std::string text = base::Describe(std::current_exception());
  Failure& last = failures[{order, callback}];
  const bool isKnown = last.text == text;
  last = {text, now};
  if (!isKnown) base::LogException(component.LogName());
}

void Components::Run(Callback callback) {
  RunStarts();
  auto& [entries, arrivals] = ListOf(callback);
  for (const Entry& entry : arrivals) Insert(entries, entry);
  arrivals.clear();
  const auto call = callback == Callback::PhysicsStep ? &Component::OnPhysicsStep
                    : callback == Callback::Frame     ? &Component::OnFrame
                                                      : &Component::OnLateFrame;
  for (const Entry& entry : entries) {
    Component& component = *entry.component;
    if (!component.awake_ || !component.started_) continue;
    try {
      (component.*call)();
    } catch (...) {
      LogFailure(component, entry.order, callback);
    }
  }
}

void Components::NotOverridden(Callback callback, Component& component) {
  component.class_->callbacks &= static_cast<unsigned char>(~static_cast<unsigned char>(callback));
  Now().sleepers = true;
}

void Components::ForgetSleepers() {
  State& now = Now();
  if (!now.sleepers) return;
  now.sleepers = false;
  std::erase_if(now.starting, [](const Component* component) { return !component->awake_; });
  for (const Callback callback : {Callback::PhysicsStep, Callback::Frame, Callback::LateFrame}) {
    const auto bit = static_cast<unsigned char>(callback);
    const auto leaves = [bit](const Entry& entry) {
      Component& component = *entry.component;
      if (component.awake_ && component.class_->callbacks & bit) return false;
      component.listed_ &= static_cast<unsigned char>(~bit);
      return true;
    };
    std::erase_if(ListOf(callback).entries, leaves);
    std::erase_if(ListOf(callback).arrivals, leaves);
  }
}

}  // namespace engine
