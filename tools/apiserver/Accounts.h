#pragma once

#include "tools/apiserver/Router.h"

#include <set>

namespace Served {
class World;

struct Save {
    std::int64_t Version, At; // milliseconds UTC
    std::string Data, Device;
};

struct Account {
    std::string Id, Name = "Norble";
    std::int64_t Created;                       // milliseconds UTC
    std::string Device{};                       // hash of the secret that a guest's device signs in with
    std::string Username{}, Salt{}, Password{}; // the password is salted and hashed
    std::string Google{};

    std::vector<Save> Saves{}; // newest last
    std::set<std::string> Blocked{};
    std::string Status{}, Activity = "{}"; // as the game last reported them
    std::int64_t SeenAt = 0;
    int Level = 1; // as the game claims; not checked
};

// All accounts, their sign-ins and their tokens.
class Accounts {
public:
    explicit Accounts(World& whole) : world(whole) {}
    void AddRoutes(Router& router);

    Account& Require(const Call& call); // the caller's account; throws a Refusal if they are not signed in
    Account* Find(std::string_view id);
    Account* FindByUsername(std::string_view username);
    std::map<std::string, Account, std::less<>>& All() { return accounts; }
    // The account that owns a match ticket. Null if the ticket is unknown or belongs to another room's match.
    Account* OfTicket(const std::string& ticket, const std::string& roomMatch);
    void Forget(std::string_view id);

private:
    struct Token {
        int SignIn;
        std::int64_t Until; // when it expires, in milliseconds UTC; 0 for refresh tokens
        bool Spent = false;
    };
    struct Ticket {
        std::string Account, RoomMatch;
    };

    Account& Create();
    JsonValue::Object Enter(const Account& account);               // starts a new sign-in
    JsonValue::Object Session(const Account& account, int signIn); // new tokens for a sign-in
    JsonValue::Object Guest(const Call& call);
    JsonValue::Object Register(const Call& call);
    JsonValue::Object LogIn(const Call& call);
    JsonValue::Object Refresh(const Call& call);
    JsonValue::Object LogOut(const Call& call);
    JsonValue::Object LinkPassword(const Call& call);
    JsonValue::Object LinkGoogle(const Call& call);
    JsonValue::Object ResolveGoogle(const Call& call);
    JsonValue::Object MatchTicket(const Call& call);
    void SetCredentials(Account& account, const JsonValue& body);

    World& world;
    std::map<std::string, Account, std::less<>> accounts; // by id
    std::map<int, std::string> signIns;                   // account id of each sign-in
    std::map<std::string, Token> tokens;
    std::map<std::string, Ticket> tickets;
    std::map<std::string, std::string> googleConflicts; // by link token: id of the account that is linked already
    int lastSignIn = 0;
};
} // namespace Served
