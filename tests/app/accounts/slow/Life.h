#pragma once
#include <array>
#include <bitset>
#include <string>

#include "base/Random.h"
#include "base/Time.h"
#include "tests/app/accounts/slow/ServerProcess.h"

// Two people, three phones and one server, for some random days. The father has two phones, his daughter has one and
// now and then borrows his. They play the whole game: each start of it is a process, and may be killed. Wins are
// written into the preferences, as the end of a level does; everything else happens by taps.
//
// In the end everybody must have all that they have won, once, and nothing of the other one; and nobody may be asked on
// the way whether to keep what is another person's. This is meant to be so, and no fault:
// - Island, countries, photo, chests and prizes stay on the phone where they were won.
// - "WHICH PROGRESS?" gives up the one that is not chosen, and a deleted account gives up all of it.
// - What is won on a full disk, or in the moment of a kill, may be missing afterwards.
// - The game cannot know whose progress a guest has made. A borrower is asked about it, uses her own account, and the
//   guest has it again once she has signed out.
// - Whoever signs out finds what was played on that phone without an account, which may be older.

enum Person { Father, Daughter };
constexpr int People = 2, Phones = 3;
constexpr Person OwnerOf(int phone) { return phone < 2 ? Father : Daughter; }
const char* NameOf(Person person);
const char* PhoneName(int phone);

// What somebody has won in one evening. Each win has a coin amount of its own and leaves a mark in the save, so that it
// can be recognized on any phone: `SkinsData` keeps for each ball whether it was worn, and win N says so of ball N.
struct Win {
  static constexpr std::size_t Most = 90;
  enum State {
    Unsure,   // the game was killed, or had no space, before it could be stored: it may be there or not
    Stored,   // must never be lost
    GivenUp,  // its owner has chosen another progress of his own, or has deleted his account: it may be there or not
  };
  Person who = Father;
  int level = 0, coins = 0;
  State state = Unsure;
};

// What a person has on one phone only: island, countries, photo, and what waits to be opened. It is the same number for
// all of them; 0 is none.
struct LeftHere {
  int number = 0;
  bool isSure = true;  // false: a kill came before it was stored, or the person has given it up
};

// What the person finds on a phone, or in an account.
struct Found {
  std::bitset<Win::Most> wins;
  int level = 0, coins = 0;
  char name[64] = {};
};

// All that the people know. It lies in memory that the processes share, because games are killed.
struct Diary {
  std::size_t wins = 0;
  std::array<Win, Win::Most> win = {};
  LeftHere left[People][Phones] = {};
  bool isKnown[People][Phones] = {};  // has been signed in on this phone: the game can tell whose progress it has there
  std::bitset<Win::Most> seen[People][Phones] = {};  // what the person has had there last
  bool isBegun[Phones] = {};
  Found found[Phones] = {};  // when the phone was last put away
  bool isPutAway = false;    // the last phone: else the game was killed
  char fault[4000] = {};     // what was wrong first
};

struct Evening {
  Person who = Father;
  int phone = 0;
  base::Date date;        // the true one
  double clockError = 0;  // of the phone, in seconds
  bool isOnline = true, isDiskFull = false, isServerIll = false;
  double killAfter = 0;  // seconds of play; 0 for never
  int killAtWrite = 0;   // of those that a change of accounts causes; 0 for never
  bool signsOut = false, deletesAccount = false;
  bool isLast = false;  // everybody signs in at last, and nothing new is won
  int seed = 0;
  std::string Text() const;
};

class Life {
 public:
  Life(int seed, int evenings, std::string folder);
  ~Life();
  std::string Live();  // what went wrong; empty when all is well. The whole story is in the folder: story.txt
  void Tell(const std::string& line) const;

 private:
  Evening AnyEvening(base::Date date);
  bool Play(const Evening& evening);  // false when something went wrong
  std::string Judge() const;

  base::Random random_;
  const int evenings_;
  const std::string folder_;
  ServerProcess server_;
  Diary& diary_;
};
