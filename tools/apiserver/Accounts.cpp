/*
 * Keeps the accounts in memory and answers the requests that create them, sign them in and link
 * further ways to sign in. A token leads to a sign-in number and that number to an account, so
 * removing the number from signIns disables all tokens of that sign-in at once. Guest, Register
 * and LogIn end in Enter, which starts a sign-in, while Refresh continues an existing one through
 * Session. Handlers for signed-in players begin with Require. Nothing here locks: ApiServer::Core
 * holds its lock while the router calls these handlers.
 */
#include "tools/apiserver/Accounts.h"

#include "engine/base/Crypto.h"
#include "engine/base/Unicode.h"
#include "game/backend/AccountRules.h"
#include "game/backend/FriendCodes.h"
#include "tools/apiserver/World.h"

#include <algorithm>

using namespace Served;

namespace {
constexpr std::size_t ShortestSecret = 32; // characters

// Serves for access and refresh tokens, match tickets and link tokens alike. Only the map that
// stores it decides what it can be used for.
std::string NewToken() { return Crypto::Hex(Crypto::RandomBytes(24)); }
// The account's salt is the key of the hash, so it must be set before this is called.
std::string Hashed(const Account& account, const std::string& password) {
    return Crypto::HmacSha256(account.Salt, password);
}
// Used both when a name is stored and when it is looked up, so " Anna " and "anna" are the same
// user.
std::string Plain(std::string_view username) { return Unicode::ToLower(Unicode::Trim(username)); }

// The account as its owner sees it. Of the secrets it tells only which ones are set, never their
// values.
JsonValue::Object Describe(const Account& account) {
    JsonValue::List linked;
    if (!account.Device.empty()) linked.emplace_back("guest");
    if (!account.Username.empty()) linked.emplace_back("password");
    if (!account.Google.empty()) linked.emplace_back("google");
    return {{"id", account.Id},
            {"name", account.Name},
            {"username", account.Username},
            {"friendCode", FriendCodes::FromPlayerId(account.Id)},
            {"createdAt", IsoTime(account.Created)},
            {"linked", std::move(linked)}};
}

// Goes through all entries, as accounts are indexed by id alone. The pointer stays valid while
// other accounts are added or removed, because a std::map does not move its entries.
template <class Accounts, class Test> Account* FindWhere(Accounts& accounts, Test test) {
    const auto found = std::ranges::find_if(accounts, [&](const auto& entry) { return test(entry.second); });
    return found == accounts.end() ? nullptr : &found->second;
}
} // namespace

void Accounts::AddRoutes(Router& router) {
    // Any code is accepted as a Google account, so signing in with Google always works.
    router.On("GET /api/auth/providers", [](const Call&) { return JsonValue::Object{{"google", true}}; });
    router.On("POST /api/auth/guest", [this](const Call& call) { return Guest(call); });
    router.On("POST /api/auth/register", [this](const Call& call) { return Register(call); });
    router.On("POST /api/auth/login", [this](const Call& call) { return LogIn(call); });
    router.On("POST /api/auth/refresh", [this](const Call& call) { return Refresh(call); });
    router.On("POST /api/auth/logout", [this](const Call& call) { return LogOut(call); });
    router.On("POST /api/auth/link/password", [this](const Call& call) { return LinkPassword(call); });
    router.On("POST /api/auth/google", [this](const Call& call) { return LinkGoogle(call); });
    router.On("POST /api/auth/google/resolve", [this](const Call& call) { return ResolveGoogle(call); });
    router.On("POST /api/matches/ticket", [this](const Call& call) { return MatchTicket(call); });
    router.On("PUT /api/me/name", [this](const Call& call) {
        Account& me = Require(call);
        me.Name = RequiredText(call.Body, "name");
        return JsonValue::Object{{"account", Describe(me)}};
    });
    router.On("GET /api/me/summary",
              [this](const Call& call) { return JsonValue::Object{{"summary", world.Saves.Summary(Require(call))}}; });
    router.On("POST /api/me/delete", [this](const Call& call) {
        // The id is copied so that it outlives the account that holds it.
        world.Delete(std::string(Require(call).Id));
        return JsonValue::Object();
    });
}

// Refresh tokens fail here because their Until is 0, which is never later than the current time.
Account& Accounts::Require(const Call& call) {
    const auto token = tokens.find(call.Bearer);
    const bool valid = token != tokens.end() && token->second.Until > world.Now();
    // The token may outlive its sign-in, for example after LogOut, so both are checked.
    const auto signIn = valid ? signIns.find(token->second.SignIn) : signIns.end();
    if (signIn == signIns.end()) throw Refusal{401, "not_signed_in"};
    // Needs no check, because Forget removes the sign-ins of an account together with it.
    return accounts.find(signIn->second)->second;
}

Account* Accounts::Find(std::string_view id) {
    const auto found = accounts.find(id);
    return found == accounts.end() ? nullptr : &found->second;
}

Account* Accounts::FindByUsername(std::string_view username) {
    const std::string name = Plain(username);
    // Guests have an empty username, so searching for an empty name would find one of them.
    return name.empty() ? nullptr : FindWhere(accounts, [&](const Account& one) { return one.Username == name; });
}

Account* Accounts::OfTicket(const std::string& ticket, const std::string& roomMatch) {
    const auto found = tickets.find(ticket);
    if (found == tickets.end()) return nullptr;
    // A ticket without a room match fits every match. Find can still return null, as tickets stay
    // when their account is deleted.
    const bool fits = found->second.RoomMatch.empty() || found->second.RoomMatch == roomMatch;
    return fits ? Find(found->second.Account) : nullptr;
}

// The account must exist. Its tokens, tickets and link tokens remain but lead nowhere: each user
// of them looks up the sign-in or the account again.
void Accounts::Forget(std::string_view id) {
    // Comes first because id may point into the account that the next line destroys.
    std::erase_if(signIns, [&](const auto& signIn) { return signIn.second == id; });
    accounts.erase(accounts.find(id));
}

Account& Accounts::Create() {
    const std::string id = "u_" + Crypto::Guid().substr(0, 16);
    return accounts.emplace(id, Account{.Id = id, .Created = world.Now()}).first->second;
}

JsonValue::Object Accounts::Enter(const Account& account) {
    // Numbers are not used twice, or old tokens of an ended sign-in would become valid again.
    // Every sign-in has its own, so signing out on one device leaves the others signed in.
    signIns[++lastSignIn] = account.Id;
    return Session(account, lastSignIn);
}

JsonValue::Object Accounts::Session(const Account& account, int signIn) {
    const std::string access = NewToken(), refresh = NewToken();
    // Seconds become milliseconds: with 900, the token ends 900,000 ms from now. Earlier access
    // tokens of the sign-in stay valid until their own time is up.
    tokens[access] = {signIn, world.Now() + world.Settings.TokenSeconds * 1000};
    // The 0 marks a refresh token. It has no end of its own and lasts as long as the sign-in.
    tokens[refresh] = {signIn, 0};
    return {{"accountId", account.Id},
            {"accessToken", access},
            {"refreshToken", refresh},
            {"expiresIn", world.Settings.TokenSeconds},
            {"account", Describe(account)}};
}

// The secret alone identifies the guest: a known one returns to its account, a new one creates an
// account. Its hash has no salt, since the account must be found by the hash.
JsonValue::Object Accounts::Guest(const Call& call) {
    const std::string secret = RequiredText(call.Body, "deviceSecret"), device = Crypto::Sha256(secret);
    if (secret.size() < ShortestSecret) throw Refusal{400, "bad_secret"};
    if (const Account* known = FindWhere(accounts, [&](const Account& one) { return one.Device == device; }))
        return Enter(*known);
    Account& made = Create();
    made.Device = device;
    return Enter(made);
}

JsonValue::Object Accounts::Register(const Call& call) {
    // A draft outside the map, so that a refused name or password leaves no half-made account
    // behind. Its empty id differs from every owner's, so any name in use counts as taken.
    Account made{.Id = {}, .Created = 0};
    SetCredentials(made, call.Body); // throws if the name or password is refused
    Account& account = Create();
    account.Username = account.Name = made.Username;
    // Salt and hash belong together: the password could not be checked with another salt.
    account.Salt = made.Salt;
    account.Password = made.Password;
    return Enter(account);
}

JsonValue::Object Accounts::LogIn(const Call& call) {
    const std::string username = RequiredText(call.Body, "username"), password = RequiredText(call.Body, "password");
    if (Plain(username).empty() || password.empty()) throw Refusal{400, "credentials_missing"};
    const Account* account = FindByUsername(username);
    // An unknown name and a wrong password get the same refusal, which does not tell which of them
    // was wrong.
    if (!account || account->Password != Hashed(*account, password)) throw Refusal{401, "invalid_credentials"};
    return Enter(*account);
}

// Exchanges a refresh token for new tokens. Each one works only once: a second use may mean that it was stolen, so it
// ends the sign-in for everyone.
JsonValue::Object Accounts::Refresh(const Call& call) {
    const auto found = tokens.find(RequiredText(call.Body, "refreshToken"));
    // An access token has an end time and is refused here.
    if (found == tokens.end() || found->second.Until != 0) throw Refusal{401, "unknown_token"};
    Token& token = found->second;
    const auto signIn = signIns.find(token.SignIn);
    if (signIn == signIns.end()) throw Refusal{401, "signed_out"};
    if (token.Spent) {
        // Ends the access tokens of this sign-in as well. A further try then gets "signed_out".
        signIns.erase(signIn);
        throw Refusal{401, "token_reused"};
    }
    // The spent token stays in the map. If it were erased, a second use would look like an unknown
    // token and the sign-in would go on.
    token.Spent = true;
    return Session(accounts.find(signIn->second)->second, token.SignIn);
}

JsonValue::Object Accounts::LogOut(const Call& call) {
    const auto token = tokens.find(RequiredText(call.Body, "refreshToken"));
    // An unknown token is no error, so signing out twice succeeds.
    if (token != tokens.end()) signIns.erase(token->second.SignIn);
    return {};
}

// Makes all checks before the first change, so a refusal leaves the account as it was. A username
// cannot be replaced by another, but giving the same one again sets a new password.
void Accounts::SetCredentials(Account& account, const JsonValue& body) {
    const std::string username = Plain(RequiredText(body, "username")), password = RequiredText(body, "password");
    if (!AccountRules::UsernameOk(username)) throw Refusal{400, "username_rules"};
    if (!AccountRules::PasswordOk(password)) throw Refusal{400, "password_rules"};
    if (!account.Username.empty() && account.Username != username) throw Refusal{409, "already_linked"};
    const Account* owner = FindByUsername(username);
    if (owner && owner->Id != account.Id) throw Refusal{409, "username_taken"};
    account.Username = username;
    // The new salt must be in place before the next line hashes with it.
    account.Salt = Crypto::RandomBytes(16);
    account.Password = Hashed(account, password);
}

JsonValue::Object Accounts::LinkPassword(const Call& call) {
    Account& me = Require(call);
    SetCredentials(me, call.Body);
    return {{"account", Describe(me)}};
}

JsonValue::Object Accounts::LinkGoogle(const Call& call) {
    Account& me = Require(call);
    const std::string google = RequiredText(call.Body, "serverAuthCode");
    // Accounts without Google have an empty code, so an empty one would match them in the search
    // below.
    if (google.empty()) throw Refusal{400, "code_missing"};
    if (!me.Google.empty() && me.Google != google) throw Refusal{409, "already_linked"};
    const Account* owner = FindWhere(accounts, [&](const Account& one) { return one.Google == google; });
    if (owner && owner->Id != me.Id) {
        const std::string token = NewToken();
        // Stores the id and not the pointer, since the other account may be deleted before the
        // player chooses.
        googleConflicts[token] = owner->Id;
        throw Refusal{
            409,
            "google_linked_elsewhere",
            {{"current", world.Saves.Summary(me)}, {"other", world.Saves.Summary(*owner)}, {"linkToken", token}}};
    }
    me.Google = google;
    return {{"account", Describe(me)}};
}

JsonValue::Object Accounts::ResolveGoogle(const Call& call) {
    Require(call);
    const std::string choice = RequiredText(call.Body, "choice");
    const auto conflict = googleConflicts.find(RequiredText(call.Body, "linkToken"));
    // A deleted owner counts as no conflict.
    const Account* owner = conflict == googleConflicts.end() ? nullptr : Find(conflict->second);
    if (!owner) throw Refusal{404, "no_conflict"};
    if (choice != "switch" && choice != "keep") throw Refusal{400, "bad_choice"};
    // Comes after the check of the choice, so a misspelt choice can be sent again with the same
    // link token. A valid one uses the token up.
    googleConflicts.erase(conflict);
    if (choice == "keep") return {{"switched", false}};
    // Signs in to the other account. The caller's own account and its sign-in are left unchanged.
    JsonValue::Object session = Enter(*owner);
    session.emplace_back("switched", true);
    return session;
}

JsonValue::Object Accounts::MatchTicket(const Call& call) {
    const std::string ticket = NewToken();
    // Using a ticket does not remove it. Boards::ReportMatch makes sure that it counts once per
    // match.
    tickets[ticket] = {Require(call).Id, call.Body["match"].Text()};
    return {{"ticket", ticket}};
}
