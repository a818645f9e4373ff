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
    std::string Device{};                       // the hash of the secret by which its device's guest signs in
    std::string Username{}, Salt{}, Password{}; // the last one hashed
    std::string Google{};

    std::vector<Save> Saves{}; // the newest last
    std::set<std::string> Blocked{};
    std::string Status{}, Activity = "{}"; // as last told
    std::int64_t SeenAt = 0;
    int Level = 1; // as he says
};

// Who there is, and who is signed in.
class Accounts {
public:
    explicit Accounts(World& whole) : world(whole) {}
    void AddRoutes(Router& router);

    Account& Require(const Call& call); // who asks; refuses when nobody is signed in
    Account* Find(std::string_view id);
    Account* FindByUsername(std::string_view username);
    std::map<std::string, Account, std::less<>>& All() { return accounts; }
    // Who got this ticket, if it is for this room's match or for none; else none.
    Account* OfTicket(const std::string& ticket, const std::string& roomMatch);
    void Forget(std::string_view id);

private:
    struct Token {
        int SignIn;
        std::int64_t Until; // milliseconds UTC; 0 for one that renews
        bool Spent = false;
    };
    struct Ticket {
        std::string Account, RoomMatch;
    };

    Account& Create();
    JsonValue::Object Enter(const Account& account);               // a new sign-in
    JsonValue::Object Session(const Account& account, int signIn); // with new tokens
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
    std::map<int, std::string> signIns;                   // the account of each
    std::map<std::string, Token> tokens;
    std::map<std::string, Ticket> tickets;
    std::map<std::string, std::string> googleConflicts; // by link token: the account that owns it
    int lastSignIn = 0;
};
} // namespace Served
