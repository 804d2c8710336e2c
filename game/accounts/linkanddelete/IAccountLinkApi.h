/*
 * Narrows the large server client to the few calls that linking an account needs. Code written
 * against the interface can run with another implementation, while NakamaAccountLinkApi forwards
 * each call to the real service and keeps no state of its own besides the pointer to it.
 */
#pragma once
#include <memory>
#include <string>

#include "base/Errors.h"
#include "server/core/INakamaApiService.h"
#include "server/core/session/LinkOrMergeResult.h"

namespace game {

// The part of the server client that AccountLinker uses.
class IAccountLinkApi {
 public:
  using Conflicts = server::INakamaApiService::Conflicts;
  using Linking = base::SharedTask<server::LinkOrMergeResult>;

  virtual ~IAccountLinkApi() = default;
  virtual bool IsUserAuthenticated() const = 0;
  virtual bool IsLoginTypeSupported(server::NakamaLoginType loginType) const = 0;
  virtual base::SharedTask<bool> IsLinkedAsync(server::NakamaLoginType loginType, base::CancellationToken token) = 0;
  // The three linking calls share one result type, so a caller can treat their endings alike. The
  // resolver is handed over with each call and not stored here.
  virtual Linking LinkOrMergeAsync(server::NakamaLoginType loginType, Conflicts resolver,
                                   base::CancellationToken token) = 0;
  virtual Linking LinkOrMergeEmailPasswordAsync(std::string email, std::string password, Conflicts resolver,
                                                base::CancellationToken token) = 0;
  virtual Linking LinkOrMergeEmailCodeAsync(std::string email, Conflicts resolver, base::CancellationToken token) = 0;
};

// The asynchronous methods are plain functions that return the service's own task. Nothing is
// awaited, caught or logged here, so failures and cancellation reach the caller unchanged.
class NakamaAccountLinkApi : public IAccountLinkApi {
 public:
  explicit NakamaAccountLinkApi(std::shared_ptr<server::INakamaApiService> api)
      : api_(base::Given(std::move(api), "api")) {}

  bool IsUserAuthenticated() const override { return api_->IsUserAuthenticated(); }
  bool IsLoginTypeSupported(server::NakamaLoginType loginType) const override {
    return api_->IsLoginTypeSupported(loginType);
  }
  base::SharedTask<bool> IsLinkedAsync(server::NakamaLoginType loginType, base::CancellationToken token) override {
    return api_->IsLinkedAsync(loginType, std::move(token));
  }
  Linking LinkOrMergeAsync(server::NakamaLoginType loginType, Conflicts resolver,
                           base::CancellationToken token) override {
    return api_->LinkOrMergeAccountAsync(loginType, std::move(resolver), std::move(token));
  }
  Linking LinkOrMergeEmailPasswordAsync(std::string email, std::string password, Conflicts resolver,
                                        base::CancellationToken token) override {
    return api_->LinkOrMergeEmailAccountAsync(std::move(email), std::move(password), std::move(resolver),
                                              std::move(token));
  }
  Linking LinkOrMergeEmailCodeAsync(std::string email, Conflicts resolver, base::CancellationToken token) override {
    // The argument order differs from the password call: the resolver comes directly after the
    // address, and the text argument follows it.
    return api_->LinkOrMergeEmailAccountWithCodeAsync(std::move(email), std::move(resolver), "", std::move(token));
  }

 private:
  // Shared ownership keeps the service alive as long as this adapter, and the const pointer ties
  // the adapter to one service for its whole life.
  const std::shared_ptr<server::INakamaApiService> api_;
};

}  // namespace game
