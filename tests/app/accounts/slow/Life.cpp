/*
 * Plays a random stretch of life of a father and a daughter with three phones and one server, and
 * checks that wins are neither lost nor given to the wrong person. Live draws evening after
 * evening, and Play runs each in a forked child, where a Visit drives the game. The child reports
 * through a Diary in shared memory, so its notes outlast it, and they shape the evenings drawn
 * later. At the end the owners visit their phones in rounds, and Judge compares what was found
 * there.
 */
#include "tests/app/accounts/slow/Life.h"

#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <new>
#include <stdexcept>

#include "base/Text.h"
#include "engine/platform/Files.h"
#include "sdk/identity/SimulatedGoogleSignIn.h"
#include "tests/app/accounts/slow/Visit.h"

const char* NameOf(Person person) { return person == Father ? "Father" : "Daughter"; }
// The order matters: phones 0 and 1 are the father's, and other code gets from one to the other
// with `1 - phone`.
const char* PhoneName(int phone) {
  constexpr std::array names = {"his old phone", "his new phone", "her phone"};
  return names[static_cast<std::size_t>(phone)];
}

// In seconds, so a clockError of -2 * month is shown as -60 days.
static constexpr double hour = 3600, day = 24 * hour, month = 30 * day;

std::string Evening::Text() const {
  std::string text = base::Format("{} {} with {}", date.ToText(), NameOf(who), PhoneName(phone));
  if (!isOnline) text += ", without a connection";
  if (isDiskFull) text += ", with a full disk";
  if (isServerIll) text += ", with a server that is ill";
  if (clockError != 0) text += base::Format(", with a clock that is {} days off", clockError / day);
  if (isCopied) text += ", which is a copy of the other one";
  if (isLast) text += ", at last";
  return text;
}

// The mapping is shared, so what a child writes after the fork reaches the parent, even if the
// child is killed. This holds only for data inside the Diary itself: memory that a child allocates
// stays its own.
static Diary& NewDiary() {
  void* shared = mmap(nullptr, sizeof(Diary), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  if (shared == MAP_FAILED) throw std::runtime_error("cannot allocate shared memory");
  return *new (shared) Diary;
}

// Both the server's clock and Live start from this date, so they agree on the first evening.
static const base::Date birth = base::Date::Parse("2026-03-01 18:00");

Life::Life(int seed, int evenings, std::string folder)
    : random_(seed), evenings_(evenings), folder_(std::move(folder)), server_(birth), diary_(NewDiary()) {
  std::filesystem::remove_all(folder_);
  std::filesystem::create_directories(folder_);
  // Set before any fork, so that each game inherits it.
  setenv("TOWER_SERVER", server_.Url().c_str(), 1);
}
Life::~Life() { munmap(&diary_, sizeof diary_); }

// Does not use a stream, which would fail on a full disk.
void Life::Tell(const std::string& line) const {
  // Opened in append mode and closed for each line, so that parent and child can both add to the
  // story, and no finished line sits in a buffer when a game is killed.
  if (std::FILE* story = std::fopen((folder_ + "/story.txt").c_str(), "a")) {
    std::fputs((line + "\n").c_str(), story);
    std::fclose(story);
  }
}

bool Life::HasProgressInAccount(Person person) const {
  const std::string account = server_.AccountOfGoogle(sdk::SimulatedGoogleSignIn::People()[person].googleId);
  return !server_.StoredIn(account, "vtlsaveprogress").empty();
}

// Draws depend on the diary and on their own order: `a && chance(8)` draws nothing if `a` is
// false. Adding, removing or moving a draw therefore changes the rest of a seed's life.
Evening Life::AnyEvening(base::Date date) {
  const auto chance = [this](int percent) { return random_.Below(100) < percent; };
  Evening evening{.phone = random_.Below(Phones), .date = date};
  const Person owner = OwnerOf(evening.phone);
  // Most people have played for some days before they get another phone.
  const bool isSecond = owner == Father && !diary_.isBegun[evening.phone] && diary_.isBegun[1 - evening.phone];
  // With one phone begun and the other drawn, half of the evenings go back to the begun one. Of
  // the rest, 80 in 100 start as a copy, which makes 40 in 100 altogether.
  if (isSecond && chance(50)) evening.phone = 1 - evening.phone;
  // The daughter borrows a phone of her father's, unless her account would take the progress of a guest there.
  const Traces& fathers = diary_.traces[Father][evening.phone];
  // A phone whose state is not known counts as a guest's, which is the careful assumption.
  const bool isGuests = !fathers.isKnown || fathers.hasGuest;
  const bool mayBorrow = diary_.isBegun[evening.phone] && (!isGuests || HasProgressInAccount(Daughter));
  const bool borrows = owner == Father && mayBorrow && chance(35);
  evening.who = borrows ? Daughter : owner;
  evening.isOnline = chance(80);
  evening.isDiskFull = diary_.isBegun[evening.phone] && chance(8);
  evening.isServerIll = evening.isOnline && chance(20);
  if (chance(10)) evening.clockError = chance(50) ? month : -2 * month;
  if (chance(20)) evening.killAfter = 5 + random_.Below(80);
  if (chance(20)) evening.killAtWrite = 1 + random_.Below(60);
  evening.signsOut = chance(borrows ? 80 : 15);
  evening.deletesAccount = !borrows && chance(3);
  if (chance(25)) evening.away = hour * random_.Between(1, 12);
  evening.isCopied = isSecond && !diary_.isBegun[evening.phone] && chance(80);
  evening.seed = random_.Below(1'000'000);
  return evening;
}

void Life::CopyPhone(int from, int to) {
  const auto folder = [this](int phone) { return folder_ + "/phone" + std::to_string(phone); };
  std::filesystem::remove_all(folder(to));  // its first start may have been killed
  std::filesystem::copy(folder(from), folder(to), std::filesystem::copy_options::recursive);
  // The copy holds the same players as the original, so the notes on both persons are copied along
  // with the files.
  for (auto& ofPhones : diary_.traces) ofPhones[to] = ofPhones[from];
  diary_.isBegun[to] = true;
}

// Plays an evening on another phone in the middle of an absence: if that lasts 4 hours, the other
// evening begins after 2. It draws until the phone differs and no copying is involved, since a
// copy could read the folder of the stopped game.
bool Life::PlayElsewhere(const Evening& evening) {
  Evening other = evening;
  // No phone is copied while its game runs.
  while (other.phone == evening.phone || other.isCopied) other = AnyEvening(evening.date.AddSeconds(evening.away / 2));
  other.away = 0;
  return Play(other);
}

bool Life::Play(const Evening& evening) {
  Tell(evening.Text());
  if (evening.isCopied) CopyPhone(1 - evening.phone, evening.phone);
  diary_.isPutAway = false;
  // Text left in the buffers would be duplicated by the fork and could be written twice.
  std::fflush(nullptr);
  const pid_t process = fork();
  if (process == 0) {
    // The game dies with its parent; otherwise a stopped one could stay behind.
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    if (!std::freopen((folder_ + "/log.txt").c_str(), "a", stderr)) _exit(1);
    std::setvbuf(stderr, nullptr, _IONBF, 0);
    std::fprintf(stderr, "---- %s\n", evening.Text().c_str());
    engine::Files::SetPlayerFolder(folder_ + "/phone" + std::to_string(evening.phone));
    Visit(evening, diary_, server_, [this](const std::string& line) {
      Tell(line);
      std::fprintf(stderr, "-- %s\n", line.c_str());
    }).Play();
    // Leaves without running the exit handlers and destructors that the child has inherited from
    // the parent.
    _exit(0);
  }
  int status = 0;
  // With WUNTRACED this also returns when the game is stopped, which means that the phone is put
  // away for a while.
  waitpid(process, &status, WUNTRACED);
  if (WIFSTOPPED(status)) {
    const bool isWell = PlayElsewhere(evening);
    // The evening in between has used the same flag, so it is cleared before this game goes on.
    diary_.isPutAway = false;
    kill(process, isWell ? SIGCONT : SIGKILL);
    waitpid(process, &status, 0);
    if (!isWell) return false;
  }
  server_.CalmDown();
  // Checked before the exit status, so that a fault noted by the game is not overwritten with "the
  // game crashed".
  if (diary_.fault[0] != 0) return false;
  // Death by a signal counts as a crash too. A game that is killed on purpose must therefore end
  // with status 0, and is recognized below by isPutAway still being false.
  if (!WIFEXITED(status) || WEXITSTATUS(status) != 0) {
    std::snprintf(diary_.fault, sizeof diary_.fault, "the game crashed");
    return false;
  }
  if (!diary_.isPutAway) Tell("  the game was killed");
  return true;
}

std::string Life::Judge() const {
  std::string faults;
  const auto note = [&](int phone, const std::string& what) {
    faults += std::string(PhoneName(phone)) + ": " + what + "\n";
  };
  for (int phone = 0; phone < Phones; ++phone) {
    const Found& found = diary_.found[phone];
    // The expected values follow from the wins found on this phone: wins of 20 and 30 coins at
    // levels 2 and 5 give 150 coins and level 5. A stranger's win is counted as well, so it is not
    // reported a second time as wrong coins.
    int coins = 100, level = 0;
    for (std::size_t i = 0; i < diary_.wins; ++i) {
      const Win& win = diary_.win[i];
      const bool isOwn = win.who == OwnerOf(phone);
      // Only a win in the state Stored can be lost; one in another state may be missing.
      if (isOwn && !found.wins[i] && win.state == Win::Stored)
        note(phone, base::Format("the owner's win {} is lost", i));
      if (!found.wins[i]) continue;
      if (!isOwn) note(phone, base::Format("win {} belongs to the other person", i));
      coins += win.coins;
      level = std::max(level, win.level);
    }
    if (found.coins != coins) note(phone, base::Format("there are {} coins instead of {}", found.coins, coins));
    if (found.level != level) note(phone, base::Format("the level is {} instead of {}", found.level, level));
    if (!std::string(found.name).starts_with(NameOf(OwnerOf(phone)))) {
      note(phone, base::Format("the player's name is '{}', not the owner's", found.name));
    }
  }
  const Found &old = diary_.found[0], &recent = diary_.found[1];
  // Stricter than the loop above: a win that may be missing must still be on both of his phones or
  // on neither.
  if (old.wins != recent.wins) note(0, "the wins differ from those on his new phone");
  if (old.coins != recent.coins || old.level != recent.level)
    note(0, "the coins or the level differ from those on his new phone");
  if (std::string(old.name) != recent.name)
    note(0, base::Format("the player's name is '{}', but '{}' on his new phone", old.name, recent.name));
  return faults;
}

std::string Life::Live() {
  base::Date date = birth;
  const auto nextEvening = [&] { date = date.AddSeconds(hour * random_.Between(2, 30)); };
  for (int i = 0; i < evenings_; ++i) {
    const Evening evening = AnyEvening(date);
    if (!Play(evening)) return diary_.fault;
    // The absence has passed as well, so the next evening is not dated before the one played in
    // between.
    date = date.AddSeconds(evening.away);
    nextEvening();
  }
  // What the daughter has won on her father's phones may still wait there for her.
  for (int phone = 0; phone < Phones; ++phone) {
    // These visits come before the rounds, because Judge measures each phone by its owner, who
    // must be the last to use it.
    if (OwnerOf(phone) == Daughter || diary_.traces[Daughter][phone].seen.none()) continue;
    if (!Play({.who = Daughter, .phone = phone, .date = date, .signsOut = true, .isLast = true})) return diary_.fault;
    nextEvening();
  }
  // What one phone uploads last reaches the others at their next start.
  for (int round = 0; round < 4 && (round < 2 || !Judge().empty()); ++round) {
    for (int phone = 0; phone < Phones; ++phone) {
      if (!Play({.who = OwnerOf(phone), .phone = phone, .date = date, .isLast = true, .seed = round})) {
        return diary_.fault;
      }
      nextEvening();
    }
  }
  return Judge();
}
