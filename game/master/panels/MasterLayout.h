#pragma once
#include <optional>
#include <string>

namespace game {

// Which look bars take in a mode of VortelMaster; none for those that change nothing.
template <class Layout>
std::optional<Layout> MasterLayoutOf(const std::string& mode) {
  if (mode == "lobby") return Layout::Lobby;
  if (mode == "ingame") return Layout::InGame;
  if (mode == "shop") return Layout::Shop;
  if (mode == "build") return Layout::Base;
  if (mode == "attack" || mode == "steal") return Layout::Attack;
  return std::nullopt;
}

}  // namespace game
