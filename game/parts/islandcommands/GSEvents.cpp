#include "game/parts/islandcommands/GSEvents.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>

#include "base/Letters.h"
#include "base/Log.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "game/parts/islandcommands/GSEventHandler.h"

namespace game {

GSEvents& GSEvents::Tower() {
  static GSEvents& bus = *new GSEvents;
  return bus;
}
GSEvents& GSEvents::World() {
  static GSEvents& bus = *new GSEvents;
  return bus;
}

void GSEvents::TriggerEvent(std::string channel, std::string action, std::string parameter) {
  Sent.Raise(channel, action, parameter);
  const auto fail = [&](const std::string& failure) {
    LogError("{}\nTriggerEvent{}:{}:{}", failure, channel, action, parameter);
  };
  try {
    Dispatch(channel, base::ToUpper(action), parameter);
  } catch (const std::out_of_range& error) {
    fail(base::Format("a field is missing, or its number is too high ({})", error.what()));
  } catch (const std::exception& error) {
    fail(error.what());
  }
}

void GSEvents::Dispatch(const std::string& channel, const std::string& action, const std::string& parameter) {
  const auto isIt = [&](const std::string& one) { return base::IsSameInAnyCase(one, channel); };
  if (std::ranges::none_of(events, isIt)) {
    return LogWarning("There is no channel {} for {}:{}", channel, action, parameter);
  }
  const Sending sending(*this);
  for (std::size_t i = listeners_.size(); i-- > 0;) {
    const Ref<GSEventHandler> listener = listeners_[i];
    if (listener && listener->Hears(channel, action)) listener->OnEventRaised(action, parameter);
  }
}

void GSEvents::RegisterListener(GSEventHandler& listener) {
  if (std::ranges::find(listeners_, Ref<GSEventHandler>(listener)) == listeners_.end())
    listeners_.emplace_back(listener);
}
void GSEvents::UnregisterListener(GSEventHandler& listener) {
  std::ranges::replace(listeners_, Ref<GSEventHandler>(listener), Ref<GSEventHandler>());
  RemoveGone();
}

GSEvents::Sending::~Sending() {
  if (--bus.sending_ == 0) bus.RemoveGone();
}

// Removes destroyed listeners, but not during a command: the other listeners must keep their positions.
void GSEvents::RemoveGone() {
  if (sending_ == 0) std::erase(listeners_, nullptr);
}

std::vector<std::string> GSEvents::Fields(const std::string& parameter, std::size_t most) {
  std::vector<std::string> fields;
  fields.reserve(static_cast<std::size_t>(std::ranges::count(parameter, '|')) + 1);
  std::size_t start = 0;
  for (std::size_t end; fields.size() + 1 < most; start = end + 1) {
    end = parameter.find('|', start);
    if (end == std::string::npos) break;
    fields.push_back(parameter.substr(start, end - start));
  }
  fields.push_back(parameter.substr(start));
  return fields;
}

std::string GSEvents::Rest(const std::vector<std::string>& fields, std::size_t first) {
  std::string rest = fields.at(first);
  for (std::size_t i = first + 1; i < fields.size(); ++i) rest += "|" + fields[i];
  return rest;
}

static std::invalid_argument NoNumber(const std::string& field) {
  return std::invalid_argument("\"" + field + "\" is no number");
}
int GSEvents::WholeNumber(const std::string& field) {
  const auto number = base::ParseWhole(field);
  if (!number || !std::in_range<int>(*number)) throw NoNumber(field);
  return static_cast<int>(*number);
}
float GSEvents::Number(const std::string& field) {
  const auto number = ParseNumber(field);
  if (!number || !std::isfinite(static_cast<float>(*number))) throw NoNumber(field);
  return static_cast<float>(*number);
}
Vec3 GSEvents::Place(const std::string& field, char separator) {
  const std::size_t second = field.find(separator), third = field.find(separator, second + 1);
  if (second == std::string::npos || third == std::string::npos)
    throw std::runtime_error("a position needs three numbers");
  return {Number(field.substr(0, second)), Number(field.substr(second + 1, third - second - 1)),
          Number(field.substr(third + 1))};
}

bool GSEvents::IsTrue(const std::string& field) { return base::ToUpper(field) == "TRUE"; }

}  // namespace game
