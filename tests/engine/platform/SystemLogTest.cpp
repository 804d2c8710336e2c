#include <SDL.h>
#include <gmock/gmock.h>

#include "base/LogHandler.h"
#include "engine/platform/SystemLog.h"

TEST(SystemLogTest, GetsEveryLineWithItsLevel) {
  std::vector<std::pair<SDL_LogPriority, std::string>> lines;
  const auto note = [](void* seen, int, SDL_LogPriority priority, const char* line) {
    static_cast<decltype(lines)*>(seen)->emplace_back(priority, line);
  };
  SDL_LogSetOutputFunction(note, &lines);
  engine::SystemLog::Use();
  const std::string longLine(6000, 'a');
  base::LogInfo("{}", "100%s of the \"coins\"");
  base::LogWarning("{}", longLine);
  base::LogError("lost");
  base::SetLogOutput(nullptr);
  base::LogInfo("not for the system");
  EXPECT_THAT(lines, testing::ElementsAre(std::pair(SDL_LOG_PRIORITY_INFO, "100%s of the \"coins\""),
                                          std::pair(SDL_LOG_PRIORITY_WARN, longLine),
                                          std::pair(SDL_LOG_PRIORITY_ERROR, "lost")));
}
