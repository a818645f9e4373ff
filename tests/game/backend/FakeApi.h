/*
 * Stands in for the network: the HTTP client hands its requests to this class, which records each
 * one under its route, such as "GET /api/friends", and answers from a table, or later if the route
 * is held. Tests start a task, then step time by hand or through Get until it ends. Statics are
 * reset when it is created and destroyed.
 */
#pragma once

#include "engine/base/Clock.h"
#include "engine/base/MainThread.h"
#include "engine/net/HttpClient.h"
#include "game/backend/BackendError.h"
#include "game/backend/rest/ApiClient.h"
#include "tests/game/GameFolder.h"

#include <algorithm>
#include <map>
#include <string>
#include <string_view>
#include <vector>

// A fake server. Tests set its answers and can delay them.
//
//     api.Say("GET /api/friends", R"({"friends":[]})");
//     api.Hold("POST /api/auth/refresh"); ... api.Release("POST /api/auth/refresh", R"({"accessToken":"new"})");
class FakeApi {
public:
    FakeApi() {
        ApiClient::Configure("http://api.test", false);
        HttpClient::AnswerWith([this](const HttpRequest& request) { return Answer(request); });
    }

    // Sets the answer to all further requests for this route.
    void Say(const std::string& route, std::string body, int status = 200) { said[route] = {status, std::move(body)}; }
    // Status 0 with an error text stands for a connection that failed, not for an answer.
    void Fall(const std::string& route) { said[route] = {0, "", "connection refused"}; }
    // Makes the next request for this route wait until Release.
    void Hold(const std::string& route) { held.emplace(route, std::nullopt); }
    // Needs a Hold for the route and a request that has arrived since. The entry is removed before
    // the answer is given, so that code resumed by it finds no old entry if it sends the same
    // request again.
    void Release(const std::string& route, std::string body, int status = 200) {
        const auto found = held.find(route);
        const TaskSource<HttpAnswer> waiting = *found->second;
        held.erase(found);
        TaskSource<HttpAnswer>(waiting).Complete(HttpAnswer{status, std::move(body)});
        Step();
    }

    std::vector<HttpRequest> Sent; // all requests so far; Url holds the route
    long Count(std::string_view route) const { return std::ranges::count(Sent, route, &HttpRequest::Url); }
    // Searches from the newest request back; at least one must have been sent.
    const HttpRequest& Last(std::string_view route) const {
        return *std::ranges::find(Sent.rbegin(), Sent.rend(), route, &HttpRequest::Url);
    }
    // Gives an empty text for a missing header, and compares names with their exact case.
    static std::string Header(const HttpRequest& request, std::string_view name) {
        const auto found = std::ranges::find(request.Headers, name, &std::pair<std::string, std::string>::first);
        return found == request.Headers.end() ? "" : found->second;
    }

    // Time moves first, then posted work runs, then tasks, so that tasks see the results of both
    // in the same step.
    static void Step(float seconds = 0.02f) {
        Clock::Advance(seconds);
        MainThread::RunPosted();
        Tasks::Run();
    }
    // Gives up after 1000 steps, 20 seconds of simulated time, so that a stuck task fails the test
    // instead of hanging it.
    template <class T> static T Get(const Task<T>& task) {
        for (int frames = 0; !task.Done() && frames < 1000; ++frames) Step();
        return task.Done() ? task.Result() : throw std::runtime_error("the task does not end");
    }
    template <class T> static BackendErrorCode CodeOf(const Task<T>& task) {
        try {
            Get(task);
        } catch (const BackendException& refused) {
            return refused.Code;
        }
        // Success is an error here. Exceptions of other types pass through unchanged.
        throw std::runtime_error("it did not fail");
    }

private:
    Task<HttpAnswer> Answer(HttpRequest request) {
        request.Url = request.Verb + " " + request.Url.substr(std::string_view("http://api.test").size());
        Sent.push_back(request);
        // Only a hold without a request takes this one; while it waits, further requests get the
        // usual answer.
        if (const auto waiting = held.find(request.Url); waiting != held.end() && !waiting->second)
            return waiting->second.emplace().Answer();
        const auto found = said.find(request.Url);
        return Finished(found == said.end() ? HttpAnswer{404, R"({"ok":false,"reason":"not_found"})"} : found->second);
    }

    // Constructed before the constructor's body runs, so its reset doesn't undo the configuration
    // made there.
    GameFolder folder;
    std::map<std::string, HttpAnswer> said;
    // Empty until the held request arrives, then the source of its answer.
    std::multimap<std::string, std::optional<TaskSource<HttpAnswer>>> held;
};
