#pragma once
#include <random>

#include "tests/server/support/StandInServer.h"

// Claims an offer repeatedly, while the reporting method fails, the disk is full, and the game ends or is killed, in
// random order. Returns the number of successful claims. At the end all faults are over and the player is signed in.
template <class Fixture>
int ClaimAmongFaults(Fixture& test, const std::string& offerId, const char* method) {
  const Fault faults[] = {Fault::Cut(),
                          Fault::Twice(),
                          Fault::Slow(3),
                          Fault::Late(3),
                          Fault::Refuse(server::StatusCode::Unavailable),
                          Fault::Refuse(server::StatusCode::Internal)};
  std::mt19937 dice(7);
  auto& isFull = test.client.storage->isFull;
  int claimed = 0;
  test.SignIn("7");
  for (int step = 0; step < 600; ++step) {
    const unsigned kind = dice() % 11;
    if (kind < 4) claimed += test.time.Finish(test.Service()->ClaimAsync(offerId)).IsSuccess();
    if (kind == 4) test.client.standIn->Next(method, faults[dice() % std::size(faults)]);
    if (kind == 5) test.time.Pass(dice() % 5);
    if (kind == 6) (void)test.time.Finish(test.Service()->SyncAllAsync());
    if (kind == 7) isFull = !isFull;
    if (kind == 8) test.SignIn("7");
    if (kind == 9 && dice() % 3 == 0) test.Kill();
    if (kind == 10 && dice() % 3 == 0) {  // the game ends during the claim
      const auto claiming = test.Service()->ClaimAsync(offerId);
      test.Stop();
      test.Start();
      claimed += test.time.Finish(claiming).IsSuccess();
    }
  }
  test.client.standIn->CalmDown();
  isFull = false;
  test.time.Pass(100);
  test.SignIn("7");
  return claimed;
}
