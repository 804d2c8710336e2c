#pragma once
#include <string>

#include "base/Event.h"
#include "base/Time.h"

namespace sdk {

struct KelSessionInfo {
  std::string id;  // random
  int length = 0;  // seconds since it began
  int count = 0;   // the first session after the installation is 1
};

// Divides the use of the game into sessions: one ends when the game does, or when nothing has happened for some
// minutes. Main thread only.
class AnalyticsSessionManager {
 public:
  static AnalyticsSessionManager& Instance();

  const KelSessionInfo& SessionInfo();  // the same object in all sessions

  base::Event<const KelSessionInfo&> NewSession;

  // For analytics.
  void Init(int renewalSeconds);
  void OnNewEvent();  // before each event; begins a new session after a long silence
  void BeginAnew();   // ends the present session; does nothing before Init

 private:
  void ResetSession();

  KelSessionInfo info_;
  double start_ = base::Uptime();
  base::Date lastEvent_;
  int renewalSeconds_ = 300;
};

}  // namespace sdk
