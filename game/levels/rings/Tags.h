#pragma once

// What a collider's object is for the rules of the run. Level content is authored with these; case matters.
namespace game::tags {

inline constexpr const char* Shield = "shield";
inline constexpr const char* Fever = "fever";
inline constexpr const char* Boost = "Boost";
inline constexpr const char* Coin = "Coin";
inline constexpr const char* BonusEnd = "BonusEnd";
inline constexpr const char* Breakable = "Breakable";
inline constexpr const char* Finish = "Finish";
inline constexpr const char* Fail = "Fail";
inline constexpr const char* Magnet = "Magnet";
inline constexpr const char* Player = "Player";
inline constexpr const char* Bot = "Bot";            // a ball that nobody steers; breaks glass, too
inline constexpr const char* Untagged = "Untagged";  // for what no rule knows by its tag

}  // namespace game::tags
