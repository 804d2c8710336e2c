#pragma once
#include <functional>
#include <memory>
#include <string>

#include "base/Errors.h"
#include "server/accounts/linking/NakamaAccountMergeHandler.h"

namespace server {

// Links a login to the player's account. If the login leads to another account already, the game decides which of the
// two accounts stays, and they are merged. The API service passes the game's calls to it. Main thread.
class NakamaLinkOrMergeCoordinator : public std::enable_shared_from_this<NakamaLinkOrMergeCoordinator> {
 public:
  using Token = base::CancellationToken;
  using Conflicts = std::shared_ptr<IAccountConflictResolver>;  // null: the registered resolver
  NakamaLinkOrMergeCoordinator(const AccountNeeds& needs, std::shared_ptr<NakamaLinkingHandler> linkingHandler,
                               std::shared_ptr<NakamaAccountMergeHandler> mergeHandler)
      : needs_(needs.Checked()),
        linkingHandler_(base::Given(std::move(linkingHandler), "linkingHandler")),
        mergeHandler_(base::Given(std::move(mergeHandler), "mergeHandler")) {}

  // These throw only if they are cancelled while the server merges. All other failures are in the result.
  base::SharedTask<LinkOrMergeResult> LinkOrMergeAccountAsync(NakamaLoginType loginType, Conflicts resolver,
                                                              Token token);
  base::SharedTask<LinkOrMergeResult> LinkOrMergeEmailAccountAsync(std::string email, std::string password,
                                                                   Conflicts resolver, Token token);
  base::SharedTask<LinkOrMergeResult> LinkOrMergeEmailAccountWithCodeAsync(std::string email, Conflicts resolver,
                                                                           std::string code, Token token);

 private:
  using LinkInfo = NakamaLinkingHandler::LinkInfo;
  using Link = std::function<base::SharedTask<LinkResult>(Token)>;
  base::SharedTask<LinkOrMergeResult> LinkOrMergeAsync(NakamaLoginType provider, Link link, Conflicts resolver,
                                                       Token token);
  base::SharedTask<std::optional<LinkOrMergeResult>> RefuseDuringPlatformAccountSwitchAsync(Token token);
  base::SharedTask<LinkOrMergeResult> ResolveConflictAsync(LinkInfo info, Conflicts resolver, Token token);
  base::SharedTask<AccountSide> BuildCurrentSideAsync(Token token);
  const AccountNeeds needs_;
  const std::shared_ptr<NakamaLinkingHandler> linkingHandler_;
  const std::shared_ptr<NakamaAccountMergeHandler> mergeHandler_;
};

}  // namespace server
