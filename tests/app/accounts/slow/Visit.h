#pragma once
#include <functional>
#include <initializer_list>
#include <string>

#include "app/DrivenGame.h"
#include "tests/app/accounts/slow/Life.h"

// One evening of one person with one phone, in its own process. The person checks whose progress the phone shows, signs
// in if it is not the own one, wins something, and puts the phone away. Ends the process if something is wrong.
class Visit {
 public:
  using Tell = std::function<void(const std::string& line)>;
  Visit(const Evening& evening, Diary& diary, ServerProcess& server, Tell tell);
  void Play();

 private:
  [[noreturn]] void Fail(const std::string& what);
  void BeginOnNewPhone();
  void HearFrame();
  bool Until(const std::function<bool()>& goal, double seconds, std::initializer_list<const char*> ways = {});

  // ---- what the person sees ----
  Found Here() const;
  Found InAccount(const std::string& userId) const;
  std::string Text(const Found& found) const;
  bool HasOwn(const Found& found) const;     // has a win of this person
  bool HasOthers(const Found& found) const;  // has a win of the other person
  std::string WhatIsWrongHere() const;       // compares the phone with what this person has left on it
  bool HasLatest(const Found& found) const;  // has everything that this person has last seen here
  bool IsOwn(const Found& here) const;       // is what this person expects on this phone
  static bool IsNew(const Found& found);
  bool HasAccount(Person person) const;  // the person has signed in with Google, on any phone
  bool IsSignedIn() const;               // with this person's account
  bool IsGuest() const;                  // no person is signed in

  // ---- what the person does ----
  bool ComeToOwnProgress();  // returns false if it cannot be reached today
  bool SignOut();
  bool SignIn(bool isSecondTry = false);
  void AnswerWhichProgress();
  void GiveUp(const Found& lost, const Found& kept);
  void Stay(double seconds);
  void UntilPlayable();
  void Enjoy();
  void LeaveInBackground();
  void Win(Person who);
  void LeaveSomethingHere();
  void CheckWhatWasLeftHere();
  void ForgetWhatWaits(int former);  // `former`: the number of the player who was here before
  void DeleteAccount();
  void PutAway();

  const Evening evening_;
  Diary& diary_;
  ServerProcess& server_;
  const Tell tell_;
  app::DrivenGame game_;
  const base::Date start_;
  const Person other_;
  Traces &own_, &others_;  // of both persons on this phone
  bool isSigningIn_ = false;
  bool isDeleting_ = false;
  bool hasAnswered_ = false;  // the question which progress counts
  int unanswered_ = 0;        // questions that the other person must answer
};
