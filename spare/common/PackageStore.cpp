/*
 * Names the members of each record for base::Record, and adds a search for the package file of a
 * release and a text form for lists.
 */
#include "spare/common/PackageStore.h"

#include <algorithm>

#include "base/Letters.h"

namespace game::packages {

// A member added to a struct must be added to its list here too, or the record does not know it.
// User names Author as its base instead of repeating its members.
RECORD_FIELDS(Plan, name, space, collaborators, private_repos)
RECORD_FIELDS(Author, login, id, avatar_url, gravatar_id, url, html_url, followers_url, following_url, gists_url,
              starred_url, subscriptions_url, organizations_url, repos_url, events_url, received_events_url, type,
              site_admin)
RECORD_FIELDS_WITH_BASE(User, Author, name, company, blog, location, email, hireable, bio, public_repos, public_gists,
                        followers, following, created_at, updated_at, private_gists, total_private_repos,
                        owned_private_repos, disk_usage, collaborators, two_factor_authentication, plan)
RECORD_FIELDS(Links, self, git, html)
RECORD_FIELDS(Content, name, path, sha, size, url, html_url, git_url, download_url, type, _links)
RECORD_FIELDS(Asset, url, id, name, label, uploader, content_type, state, size, download_count, created_at, updated_at,
              browser_download_url)
RECORD_FIELDS(Release, url, assets_url, upload_url, html_url, id, tag_name, target_commitish, name, draft, author,
              prerelease, created_at, published_at, assets, tarball_url, zipball_url, body)
RECORD_FIELDS(Releases, releases)
RECORD_FIELDS(ErrorMessage, message, documentation_url)
RECORD_FIELDS(ListContainer, dataList)
RECORD_FIELDS(MorvikStoreData, devMode, isInitialized, downloadedPackageInfo, packages)

const Asset* Release::GetOstraPackage() const {
  // The word may stand anywhere in the name, and case matters: "tool.enginepackage" matches,
  // "tool.EnginePackage" does not.
  const auto isPackage = [](const Asset& asset) { return asset.name.find(packageWord) != std::string::npos; };
  const auto found = std::ranges::find_if(assets, isPackage);
  // The pointer leads into `assets`, so it is valid only as long as the release lives and that
  // list is unchanged.
  return found == assets.end() ? nullptr : &*found;
}

std::string ListContainer::ToString() const { return "[" + base::Joined(dataList) + "]"; }

}  // namespace game::packages
