#pragma once

#include <map>
#include <optional>
#include <string>

#include "platform/io/DateTime.h"
#include "platform/io/Json.h"
#include "tools/server/HttpServer.h"

/// A prize-campaign service on a test server: one campaign with its picture, logo and video, for any game and any key.
/// Claims are remembered while it lives. Every player has won two prizes before, so that the history is not empty.
class CampaignService {
public:
    struct Settings {
        /// How every answer is sent. From status 300 on it has only the words for the status.
        HttpServer::Reply manner;
        bool hasData = true;
        bool isJsonBroken = false;
        bool hasVideo = true;
    };
    /// May change at any time.
    Settings settings;

    /// Answers all paths that have no replies of their own. The campaign runs for a week from now.
    explicit CampaignService(HttpServer& server, DateTime utcNow = DateTime::UtcNow());
    CampaignService(const CampaignService&) = delete;
    CampaignService& operator=(const CampaignService&) = delete;

    /// The "data" of the campaign's reply.
    Json Campaign() const;

private:
    HttpServer::Reply ReplyTo(const HttpServer::Request& request);
    std::optional<std::string> BodyFor(const HttpServer::Request& request);
    Json Offer(const Json& request);
    Json Claim(const Json& request);
    Json History(const Json& request) const;
    Json Envelope(Json data) const;
    Json HistoryEntry(int index, const std::string& code) const;

    const std::string _address;
    const DateTime _start;
    /// By user id.
    std::map<std::string, std::string> _claimedCodes;
};
