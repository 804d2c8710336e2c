#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/Record.h"

// Records of a tool that lists code packages for developers: the answers of the server where the packages are
// published, and the settings of the tool. Members have the names that the answers use.
namespace game::packages {

struct Plan {
  std::string name;
  std::int64_t space = 0;
  int collaborators = 0;
  int private_repos = 0;
  static const base::Record& Fields();
};

struct Author {
  std::string login;
  std::int64_t id = 0;
  std::string avatar_url, gravatar_id, url, html_url, followers_url, following_url, gists_url, starred_url;
  std::string subscriptions_url, organizations_url, repos_url, events_url, received_events_url, type;
  bool site_admin = false;
  static const base::Record& Fields();
};

using Uploader = Author;  // the account that has uploaded a file

struct User : Author {
  std::string name, company, blog, location, email;
  bool hireable = false;
  std::string bio;
  int public_repos = 0, public_gists = 0, followers = 0, following = 0;
  std::string created_at, updated_at;
  int private_gists = 0, total_private_repos = 0, owned_private_repos = 0;
  std::int64_t disk_usage = 0;
  int collaborators = 0;
  bool two_factor_authentication = false;
  Plan plan;
  static const base::Record& Fields();
};

struct Links {
  std::string self, git, html;
  static const base::Record& Fields();
};

struct Content {
  std::string name, path, sha;
  std::int64_t size = 0;
  std::string url, html_url, git_url, download_url, type;
  Links _links;
  static const base::Record& Fields();
};

struct Asset {
  std::string url;
  std::int64_t id = 0;
  std::string name, label;
  Uploader uploader;
  std::string content_type, state;
  std::int64_t size = 0, download_count = 0;
  std::string created_at, updated_at, browser_download_url;
  static const base::Record& Fields();
};

struct Release {
  static constexpr const char* packageWord = "enginepackage";  // part of the names of files that contain a package

  std::string url, assets_url, upload_url, html_url;
  std::int64_t id = 0;
  std::string tag_name, target_commitish, name;
  bool draft = false;
  Author author;
  bool prerelease = false;
  std::string created_at, published_at;
  std::vector<Asset> assets;
  std::string tarball_url, zipball_url, body;

  const Asset* GetOstraPackage() const;  // returns the first package, or null
  static const base::Record& Fields();
};

struct Releases {
  std::vector<Release> releases;
  static const base::Record& Fields();
};

struct ErrorMessage {
  std::string message, documentation_url;
  static const base::Record& Fields();
};

struct ListContainer {
  std::vector<std::string> dataList;
  std::string ToString() const;  // "[a, b]"
  static const base::Record& Fields();
};

// The settings of the tool.
struct MorvikStoreData {
  bool devMode = false;
  bool isInitialized = false;
  bool downloadedPackageInfo = false;
  std::vector<Content> packages;
  static const base::Record& Fields();
};

}  // namespace game::packages
