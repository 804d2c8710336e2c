#pragma once
#include <random>

#include "tests/server/support/StandInServer.h"

// Adds a random fault to the next calls of a method that the start, the refresh or the session needs. Delays take up to
// `seconds`.
inline void SetRandomFault(StandInServer& server, std::mt19937& random, double seconds) {
  using server::StatusCode;
  static constexpr const char* methods[] = {"nakama.api.Nakama/Echo", "nakama.api.Nakama/AuthenticateDevice",
                                            "nakama.api.Nakama/OnSessionInit", "nakama.api.Nakama/SessionRefresh",
                                            "nakama.api.AccountService/GetAccount"};
  static constexpr StatusCode statuses[] = {StatusCode::Unavailable, StatusCode::Unauthenticated, StatusCode::Internal,
                                            StatusCode::DeadlineExceeded, StatusCode::Cancelled};
  const double pause = seconds * static_cast<double>(random() % 100) / 100;
  const Fault faults[] = {Fault::Cut(), Fault::Twice(), Fault::Slow(pause), Fault::Late(pause),
                          Fault::Refuse(statuses[random() % std::size(statuses)])};
  server.Next(methods[random() % std::size(methods)], faults[random() % std::size(faults)],
              static_cast<int>(1 + random() % 3));
}
