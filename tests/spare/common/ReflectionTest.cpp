/*
 * Registers small classes under text names and then reads, sets and calls their members through
 * Reflection, comparing the returned values, the changed objects and the log. The fixture
 * registers Wallet and Purse and turns logging on before each test, and a test that needs another
 * class registers it first. Arguments and new values may come as text or numbers and are converted
 * to the type of the member. A name that is not found gives false or an empty value, while a value
 * that cannot be converted throws.
 */
#include "base/Errors.h"
#include "game/levels/rings/PlatformType.h"
#include "spare/common/Reflection.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {
using testing::HasSubstr;

class Wallet {
 public:
  int coins = 5;
  std::vector<int> prizes;
  // The factor 10 makes the order of the arguments visible: 2 and 3 give 23, while 3 and 2 would
  // give 32.
  int Sum(int a, int b) const { return a * 10 + b; }
  const std::string& Owner() const { return owner_; }
  void SetOwner(const std::string& owner) { owner_ = owner; }

  // This value is shared by all wallets and outlasts a test, so the tests that compare it set it
  // first.
  inline static float rate = 1.5f;
  static int Twice(int number, int times) { return number * times; }

 private:
  std::string owner_ = "ann";
};

// Offers a wallet in the ways a path can meet one: as a member, as a null pointer, as a copy, in a
// list and by reference from a call that can throw.
class Purse : public Component {
 public:
  Wallet wallet;
  Wallet* none = nullptr;
  std::vector<Wallet> Copies() const { return {wallet}; }
  Wallet Copy() const { return wallet; }
  // A null pointer is allowed and adds nothing, so an empty default argument gives just the
  // wallet's own 5 coins.
  int Count(const Wallet* other) const { return wallet.coins + (other ? other->coins : 0); }
  Wallet& Open(const std::string& key) {
    if (key != "key") throw std::runtime_error("wrong key");
    return wallet;
  }
};

class OldPurse : public Component {
 public:
  Event<> Emptied;
  static constexpr int size = 3;
  static constexpr const char* label = "old";
  const char* note = nullptr;
  // Keeps the address and not a copy, so a test can tell whether the very same object was passed.
  void Follow(const OldPurse& other) { leader = &other; }
  const OldPurse* leader = nullptr;
};

struct Bank {
  std::vector<Wallet> wallets;
  std::vector<Ref<GameObject>> doors;
  std::optional<int> limit;
  // A string_view owns no text, so when a number is passed, the text made from it has to live
  // until the call returns.
  static std::size_t CountLetters(std::string_view text) { return text.size(); }
};

// Has one enumeration whose enumerators can be read and written by name and one that is shown as a
// number. A vector of bool has no real bool elements to refer to, so gaps needs its own check.
struct Ring {
  enum class Size { Small, Large };
  PlatformType type = PlatformType::Hard;
  Size size = Size::Large;
  std::vector<bool> gaps = {true, false};
};

class ReflectionTest : public KitTest {
 protected:
  // Default values belong to the last parameters: the 7 is for b in Sum and the 2 is for times in
  // Twice. Count is registered twice, with an empty default and without one, so that both cases
  // can be tested with the same function.
  ReflectionTest() {
    Types::Add<Wallet>("Tests.Wallet", "Kits")
        .Field("coins", &Wallet::coins)
        .Field("prizes", &Wallet::prizes)
        .Field("rate", &Wallet::rate)
        .Property("Owner", &Wallet::Owner, &Wallet::SetOwner)
        .Method("Sum", &Wallet::Sum, {7})
        .Method("Twice", &Wallet::Twice, {2});
    Types::Add<Purse>("Tests.Purse")
        .Field("wallet", &Purse::wallet)
        .Field("none", &Purse::none)
        .Method("Open", &Purse::Open)
        .Method("Copy", &Purse::Copy)
        .Method("Count", &Purse::Count, {Value()})
        .Method("CountBoth", &Purse::Count)
        .Method("Copies", &Purse::Copies);
    Reflection::LogEnabled = true;
  }
  // The switch is static and would otherwise stay on for the tests that follow.
  ~ReflectionTest() override { Reflection::LogEnabled = false; }
  // As a member it exists before the body of the constructor runs, so it captures what is logged
  // during the whole test.
  const LogCapture log;
};

TEST_F(ReflectionTest, CallsAndSetsStaticMembers) {
  // The empty arg0 is passed over, so 7 becomes the first parameter and the default value 2 the
  // second, which gives 14.
  EXPECT_EQ(Reflection::CallStaticClassMethod("Tests.Wallet", "Twice", {.arg1 = "7"}), Value(14));
  EXPECT_THAT(log.text,
              HasSubstr("Info: [Reflection.CallStaticClassMethod] classType: Tests.Wallet, methodName: Twice, "
                        "arg0: , arg1: 7, arg2: , arg3: , arg4: , returnValue: 14\n"));
  EXPECT_TRUE(Reflection::SetOstraStaticClassMember("Kits", "Tests.Wallet", "rate", "2.5"));
  EXPECT_EQ(Wallet::rate, 2.5f);
  EXPECT_EQ(Reflection::GetStaticClassMember("Tests.Wallet", "rate"), Value(2.5));
  // An unknown class is no error for the caller: the result is false, and the warning shows an
  // empty class name.
  EXPECT_FALSE(Reflection::SetStaticClassMember("Tests.Nobody", "rate", 1));
  EXPECT_THAT(log.text, HasSubstr("Warning: [Reflection.SetStaticClassMember] failed, classType: , memberName: rate, "
                                  "memberValue: 1\n"));
  EXPECT_TRUE(Reflection::GetStaticClassMember("Tests.Wallet", "Twice").IsNone()) << "a method";

  // Text that is no number and a missing value are told apart by the type of the exception.
  EXPECT_THROW(Reflection::SetStaticClassMember("Tests.Wallet", "rate", "much"), FormatError);
  EXPECT_THROW(Reflection::SetStaticClassMember("Tests.Wallet", "rate", {}), ArgumentNullError);
  EXPECT_THROW(Reflection::GetStaticClassMember("Tests.Wallet", "coins"), InvalidOperation)
      << "a member that is not static needs an object";
  EXPECT_THROW(Reflection::CallStaticClassMethod("Tests.Wallet", "Twice", {1, 2, 3}), ArgumentError);
  EXPECT_THROW(Reflection::CallStaticClassMethod("Tests.Wallet", "Twice", {}), FormatError)
      << "the parameter has no default value";
}

TEST_F(ReflectionTest, SetsMembersOfObjects) {
  Wallet wallet;
  const Instance object = Types::Of(wallet);
  EXPECT_TRUE(Reflection::SetInstanceMember(object, "prizes", "1,2,3"));
  EXPECT_THAT(wallet.prizes, testing::ElementsAre(1, 2, 3));
  // An empty entry in a list is refused, and the check below shows that the three old numbers are
  // kept.
  EXPECT_THROW(Reflection::SetInstanceMember(object, "prizes", "1,,3"), FormatError);
  EXPECT_EQ(wallet.prizes.size(), 3u);
  // Goes through the setter, with the number turned into text first.
  EXPECT_TRUE(Reflection::SetInstanceMember(object, "Owner", 12));
  EXPECT_EQ(wallet.Owner(), "12");
  EXPECT_FALSE(Reflection::SetInstanceMember(object, "Sum", 1));
}

TEST_F(ReflectionTest, ReadsAndWritesEnumeratorsByName) {
  Types::Add<Ring>("Tests.Ring").Field("type", &Ring::type).Field("size", &Ring::size).Field("gaps", &Ring::gaps);
  Ring ring;
  const Instance object = Types::Of(ring);
  Reflection::LogObject(object);
  EXPECT_EQ(log.text, "Info: type:Hard\nInfo: size:1\nInfo: gaps:true,false\n");
  EXPECT_TRUE(Reflection::SetInstanceMember(object, "type", "Glass"));
  EXPECT_EQ(ring.type, PlatformType::Glass);
  // A number is accepted even where the enumerators have names.
  EXPECT_TRUE(Reflection::SetInstanceMember(object, "type", 1));
  EXPECT_EQ(ring.type, PlatformType::Easy);
  EXPECT_TRUE(Reflection::SetInstanceMember(object, "size", 0));
  EXPECT_EQ(ring.size, Ring::Size::Small);
  EXPECT_THROW(Reflection::SetInstanceMember(object, "type", "Wooden"), FormatError);
}

TEST_F(ReflectionTest, PassesObjectsByReference) {
  Types::Add<GameObject>("Engine.GameObject").Property("Name", &GameObject::Name);
  Types::Add<OldPurse>("Tests.OldPurse")
      .Property("Object", &OldPurse::Object)
      .Field("Emptied", &OldPurse::Emptied)
      .Field("size", &OldPurse::size)
      .Field("label", &OldPurse::label)
      .Field("note", &OldPurse::note)
      .Method("Follow", &OldPurse::Follow);
  GameObject &first = AddObject("First"), &second = AddObject("Second");
  const Value leader = Types::Of(first.Add<OldPurse>());
  OldPurse& follower = second.Add<OldPurse>();
  // The class is found by its short name, without the part before the dot. The component has to
  // arrive by reference, since Follow keeps its address.
  Reflection::CallSceneObjectComponentMethod(second, "OldPurse", "Follow", {leader});
  EXPECT_EQ(follower.leader, first.Get<OldPurse>().Get());
  EXPECT_EQ(Reflection::GetValueFromPath(leader, "Object.Name"), Value("First"));
  EXPECT_EQ(Reflection::GetStaticClassMember("Tests.OldPurse", "size"), Value(3));
  EXPECT_EQ(Reflection::GetStaticClassMember("Tests.OldPurse", "label"), Value("old"));
  EXPECT_TRUE(Reflection::GetValueFromPath(leader, "note").IsNone());
  // A constant can be read like a static member, but writing to it must throw.
  EXPECT_THROW(Reflection::SetStaticClassMember("Tests.OldPurse", "size", 4), InvalidOperation);
}

TEST_F(ReflectionTest, CopiesMembersBetweenObjects) {
  Types::Add<GameObject>("Engine.GameObject").Property("Name", &GameObject::Name);
  Types::Add<Bank>("Tests.Bank")
      .Field("wallets", &Bank::wallets)
      .Field("doors", &Bank::doors)
      .Field("limit", &Bank::limit)
      .Method("CountLetters", &Bank::CountLetters);
  Bank bank{.wallets = {{}, {}}, .doors = {nullptr, AddObject("Door")}, .limit = 3}, copy;
  // The name is long enough that common string types keep it outside the object, so a copy that is
  // not deep would show.
  bank.wallets[1].SetOwner("somebody with a long name");
  for (const char* member : {"wallets", "doors", "limit"}) {
    const Value value = Reflection::GetValueFromPath(Types::Of(bank), member);
    EXPECT_TRUE(Reflection::SetInstanceMember(Types::Of(copy), member, value)) << member;
  }
  ASSERT_EQ(copy.wallets.size(), 2u);
  EXPECT_EQ(copy.wallets[1].Owner(), "somebody with a long name");
  EXPECT_EQ(copy.doors, bank.doors) << "an empty entry must be copied, too";
  EXPECT_EQ(copy.limit, 3);
  // The number 125 becomes a text of three letters.
  EXPECT_EQ(Reflection::CallStaticClassMethod("Tests.Bank", "CountLetters", {125}), Value(3));
}

TEST_F(ReflectionTest, ReadsValuesAlongAPath) {
  Purse& purse = AddObject("Purse").Add<Purse>();
  const Value start = Types::Of(purse);
  const struct {
    const char* path;
    // Spaces around the path are ignored, and an empty argument between two commas is dropped, so
    // "2,,3" passes 2 and 3. A step whose name is unknown is skipped and the path goes on from the
    // same object, which is why "nothing" alone returns the start. A null pointer ends in an empty
    // value. The object returned by Copy is temporary and has to live until Owner is read.
    Value value;
  } cases[] = {{" wallet.coins ", 5},
               {"wallet.Sum( 2,,3)", 23},
               {"wallet.Sum(2)", 27},
               {"Open(key).Owner", "ann"},
               {"Copy().Owner", "ann"},
               {"Count()", 5},
               {"nothing.wallet.nothing.coins", 5},
               {"none.coins", {}},
               {"wallet.Sum(1.5).coins", 5},
               {"nothing", start}};
  for (const auto& test : cases) EXPECT_EQ(Reflection::GetValueFromPath(start, test.path), test.value) << test.path;
  const Value copies = Reflection::GetValueFromPath(start, "Copies()");
  EXPECT_EQ(Reflection::GetValueFromPath(std::get<std::vector<Value>>(copies)[0], "coins"), Value(5));
  EXPECT_THROW(Reflection::GetValueFromPath(start, "wallet.Sum( ,3)"), FormatError)
      << "a blank argument counts as left out, and this parameter has no default value";
  // An exception thrown by the called method reaches the caller.
  EXPECT_THROW(Reflection::GetValueFromPath(start, "Open(else)"), std::runtime_error);
  for (const char* path : {"Open()", "CountBoth()"}) {
    EXPECT_THROW(Reflection::GetValueFromPath(start, path), FormatError)
        << path << ": this parameter has no default value";
  }
}

TEST_F(ReflectionTest, FindsComponentsByObjectNameOrTag) {
  GameObject& top = AddObject("Top");
  GameObject& hidden = top.AddChild("Hidden");
  // The inactive child comes first and holds 9 coins, so the 5 found below proves that the search
  // passes over it.
  hidden.Add<Purse>().wallet.coins = 9;
  hidden.SetActive(false);
  Purse& purse = top.AddChild("Below").Add<Purse>();
  top.SetTag("Bank");
  EXPECT_EQ(Reflection::GetSceneObjectComponentMemberWithTag("Bank", "Tests.Purse", "wallet.coins"), Value(5));
  // Open returns a reference, so the result must equal an instance of the wallet itself and not a
  // copy.
  EXPECT_EQ(Reflection::CallSceneObjectComponentMethodWithName("Top", "Purse", "Open", {"key"}),
            Value(Types::Of(purse.wallet)));
  EXPECT_TRUE(Reflection::GetSceneObjectComponentMemberWithName("Nobody", "Tests.Purse", "wallet").IsNone());
  EXPECT_FALSE(Reflection::SetSceneObjectComponentMember(top, "Tests.Wallet", "coins", 1))
      << "the object has no such component";
  EXPECT_THAT(log.text, HasSubstr("Warning: [Reflection.SetSceneObjectComponentMember] failed, "));
}

TEST_F(ReflectionTest, PrefersAComponentOfTheObjectToOneBelowIt) {
  // Now two classes share the short name Purse. The objects are built both ways round, so that the
  // order in which the classes were registered cannot decide the result.
  Types::Add<OldPurse>("Old.Purse");
  GameObject& fresh = AddObject("Fresh");
  Purse& purse = fresh.Add<Purse>();
  fresh.AddChild("Below").Add<OldPurse>();
  GameObject& old = AddObject("Old");
  OldPurse& oldPurse = old.Add<OldPurse>();
  old.AddChild("Below").Add<Purse>();
  EXPECT_EQ(Types::FindComponent(fresh, "Purse"), Types::Of(purse));
  EXPECT_EQ(Types::FindComponent(old, "Purse"), Types::Of(oldPurse));
}

TEST_F(ReflectionTest, LogObjectWritesAlsoWhenLoggingIsOff) {
  Reflection::LogEnabled = false;
  // Must be written as 0.1, without the further digits that a float shows when it is widened to
  // double.
  Wallet::rate = 0.1f;
  const Wallet wallet;
  Reflection::LogObject(Types::Of(wallet));
  // Logging is off, so this call must add nothing to the text compared below.
  Reflection::GetStaticClassMember("Tests.Wallet", "rate");
  EXPECT_EQ(log.text, "Info: coins:5\nInfo: prizes:\nInfo: rate:0.1\nInfo: Owner:ann\n");
}

}  // namespace
}  // namespace game
