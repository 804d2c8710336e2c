#include "engine/platform/SystemLog.h"

#include <SDL.h>

#include <string>

#include "base/LogHandler.h"

namespace engine {

void SystemLog::UseOnPhones() {
  const std::string system = SDL_GetPlatform();
  if (system == "Android" || system == "iOS") Use();
}

void SystemLog::Use() {
  base::SetLogOutput([](base::LogLevel level, const std::string& line) {
    static constexpr SDL_LogPriority priorities[] = {SDL_LOG_PRIORITY_INFO, SDL_LOG_PRIORITY_WARN,
                                                     SDL_LOG_PRIORITY_ERROR};
    SDL_LogMessage(SDL_LOG_CATEGORY_APPLICATION, priorities[static_cast<int>(level)], "%s", line.c_str());
  });
}

}  // namespace engine
