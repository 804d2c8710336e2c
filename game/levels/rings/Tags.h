#pragma once

// Tags of objects with colliders. They tell the rules of the run what the ball has touched.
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
inline constexpr const char* Bot = "Bot";            // breaks glass, as the ball does; not used by our scenes
inline constexpr const char* Untagged = "Untagged";  // for objects without a rule

}  // namespace game::tags
