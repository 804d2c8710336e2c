#pragma once
#include <string>

#include "base/Event.h"
#include "base/Time.h"

namespace sdk {

struct KelSessionInfo {
  std::string id;  // random
  int length = 0;  // seconds since the session began
  int count = 0;   // 1 for the first session after the installation
};

// Divides the use of the game into sessions. A session ends with the program, or after some minutes without an event.
// Main thread only.
class AnalyticsSessionManager {
 public:
  static AnalyticsSessionManager& Instance();

  const KelSessionInfo& SessionInfo();  // returns the same object for all sessions

  base::Event<const KelSessionInfo&> NewSession;

  // For the analytics only.
  void Init(int renewalSeconds);
  void OnNewEvent();  // call before each event; begins a new session after a long silence
  void BeginAnew();   // ends the present session; does nothing before Init

 private:
  void ResetSession();

  KelSessionInfo info_;
  double start_ = base::Uptime();
  base::Date lastEvent_;
  int renewalSeconds_ = 300;
};

}  // namespace sdk
