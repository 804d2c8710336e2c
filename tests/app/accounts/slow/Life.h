#pragma once
#include <array>
#include <bitset>
#include <string>

#include "base/Random.h"
#include "base/Time.h"
#include "tests/app/accounts/slow/ServerProcess.h"

// Two people, three phones and one server, for some random days. The father has two phones. His daughter has one, and
// sometimes borrows one of his. They play the whole game: each start is a process, and may be killed. Wins are written
// into the preferences, as the end of a level does; everything else happens by taps. Some wins cost more than they
// bring, as if the person had bought something.
//
// A game may lie in the background for hours, while somebody plays on another phone. The father's second phone may
// begin as a copy of his first one, as phones do that are set up from a backup.
//
// In the end each person must have all own wins, once, and none of the other person's. The game must never ask a person
// whether to keep the other person's progress. These things are intended, and no faults:
// - Island, countries, photo, gifts and prizes stay on the phone where they were won.
//   `Estate` copies islands after the first lessons, and countries that have begun to fill: nobody here gets that far.
// - "WHICH PROGRESS?" gives up the progress that is not chosen, and a deleted account gives up all of it.
// - Wins on a full disk, or in the moment of a kill, may be missing afterwards.
// - The game cannot know whose progress a guest has made. A borrower is asked about it, uses her own account, and the
//   guest has it again once she has signed out. An account without progress would take the guest's, so the daughter
//   does not borrow a phone with such progress while her account has none.
// - After a sign-out, a person finds what was played on that phone without an account, which may be older.
//
// One fault of the game is known, which hardly anybody meets: the game is killed within a second after the player has
// linked a login, and another phone is set up from a copy then. If that phone syncs first, the player loses the coins
// that the first phone has won since.

enum Person { Father, Daughter };
constexpr int People = 2, Phones = 3;
constexpr Person OwnerOf(int phone) { return phone < 2 ? Father : Daughter; }
const char* NameOf(Person person);
const char* PhoneName(int phone);

// What a person has won in one evening. Each win has its own amount of coins and leaves a mark in the save, so that it
// can be recognized on any phone. The mark: `SkinsData` stores for each ball whether it was worn, and win N marks ball
// N.
struct Win {
  static constexpr std::size_t Most = 90;
  enum State {
    Unsure,   // the game was killed, or the disk was full, before it could be stored: it may be there or not
    Stored,   // must never be lost
    GivenUp,  // its owner has chosen another own progress, or has deleted the account: it may be there or not
  };
  Person who = Father;
  int level = 0;
  int coins = 0;  // negative if the person has spent more than the level brought
  State state = Unsure;
};

// What a person has on one phone only: island, countries, photo, and what waits to be opened. All of them store the
// same number; 0 means none.
struct LeftHere {
  int number = 0;
  bool isSure = true;  // false: a kill came before it was stored, or the person has given it up
};

// What a person has done on one phone, and knows about it.
struct Traces {
  LeftHere left = {};
  std::bitset<Win::Most> seen = {};  // what the person has last seen here
  // The person's account has had everything that the person has here, so the game can tell whose progress is there.
  // Ends when the account is deleted, on any phone.
  bool isKnown = false;
  // The person has chosen the account's progress here, where the own one may still wait as a guest's.
  bool hasGuest = false;
  // The account's progress has not come yet, although the person has signed in or chosen it. What the person wins until
  // then stays with the guest's progress.
  bool awaitsAccount = false;
  bool hasSignedIn = false;  // and nobody has put the phone away as a guest since
};

// What a person finds on a phone, or in an account.
struct Found {
  std::bitset<Win::Most> wins;
  int level = 0, coins = 0;
  char name[64] = {};
};

// Everything that the two people know. Lies in memory that the processes share, since games are killed.
struct Diary {
  std::size_t wins = 0;
  std::array<Win, Win::Most> win = {};
  Traces traces[People][Phones] = {};
  bool isBegun[Phones] = {};
  Found found[Phones] = {};  // on each phone, when it was last put away
  bool isPutAway = false;    // the last phone was put away; false: its game was killed
  char fault[4000] = {};     // the first fault
};

struct Evening {
  Person who = Father;
  int phone = 0;
  base::Date date;        // the true date
  double clockError = 0;  // by which the phone's clock is wrong, in seconds
  bool isOnline = true, isDiskFull = false, isServerIll = false;
  double killAfter = 0;  // after so many seconds of play; 0: never
  int killAtWrite = 0;   // at this write during a change of accounts; 0: never
  bool signsOut = false, deletesAccount = false;
  double away = 0;        // the game lies in the background for so many seconds, while another phone is used; 0: never
  bool isCopied = false;  // the phone has just been set up from a copy of the person's other phone
  bool isLast = false;    // at the end everybody signs in, and nothing new is won
  int seed = 0;
  std::string Text() const;
};

class Life {
 public:
  Life(int seed, int evenings, std::string folder);
  ~Life();
  std::string Live();  // returns what went wrong, or an empty text. The whole story is in the folder: story.txt
  void Tell(const std::string& line) const;

 private:
  Evening AnyEvening(base::Date date);
  bool HasProgressInAccount(Person person) const;
  bool Play(const Evening& evening);           // returns false if something went wrong
  bool PlayElsewhere(const Evening& evening);  // while the game of this evening lies in the background
  void CopyPhone(int from, int to);
  std::string Judge() const;

  base::Random random_;
  const int evenings_;
  const std::string folder_;
  ServerProcess server_;
  Diary& diary_;
};
