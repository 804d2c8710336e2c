#pragma once
#include <functional>
#include <initializer_list>
#include <string>

#include "app/DrivenGame.h"
#include "tests/app/accounts/slow/Life.h"

// One evening of one person with one phone, in a process of its own: looks whose progress the phone shows, signs in
// where it is not the person's own, wins something, and puts the phone away. Ends the process when something is wrong.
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

  // What the person sees.
  Found Here() const;
  Found InAccount(const std::string& userId) const;
  std::string Text(const Found& found) const;
  bool HasOwn(const Found& found) const;     // something that this person has won
  bool HasOthers(const Found& found) const;  // something that the other one has won
  std::string WhatIsWrongHere() const;       // with what this person has left on this phone
  bool HasLatest(const Found& found) const;  // all that this person has seen here last
  bool IsOwn(const Found& here) const;       // what this person expects on this phone
  static bool IsNew(const Found& found);
  bool HasAccount(Person person) const;  // has signed in with Google, on any phone
  bool IsSignedIn() const;               // with the person's own account
  bool IsGuest() const;                  // nobody is signed in

  // What the person does.
  bool ComeToOwnProgress();  // false when it cannot be reached today
  bool SignOut();
  bool SignIn(bool isSecondTry = false);
  void AnswerWhichProgress();
  void GiveUp(const Found& lost, const Found& kept);
  void Stay(double seconds);
  void Enjoy();
  void Win(Person who);
  void LeaveSomethingHere();
  void CheckWhatWasLeftHere();
  void DeleteAccount();
  void PutAway();

  const Evening evening_;
  Diary& diary_;
  ServerProcess& server_;
  const Tell tell_;
  app::DrivenGame game_;
  const base::Date start_;
  const Person other_;
  bool isSigningIn_ = false;
  int unanswered_ = 0;  // questions that are the other one's to answer
};
