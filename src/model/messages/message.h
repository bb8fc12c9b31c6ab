// Every message of the entry point is one JSON object: an envelope, and beside its keys those of a plain record. The
// records stand in this folder, for client and local server alike; they know nothing of what is done with them.
//   const Request request = SelectAnimalRequest{1001};
//   if (const auto* purchase = response.As<PurchaseItemResponse>()) ...
// A server reads the envelope with ReadJson<Request>, and then the same text as the record that the type stands for.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <typeinfo>

#include "foundation/json/write_json.h"
#include "model/messages/request_types.h"

namespace Vantrell::Game {

struct MessageType {
    constexpr MessageType(RequestTypes::Normal type) : Number(static_cast<int>(type)), IsSecure(false) {}
    constexpr MessageType(RequestTypes::Secure type) : Number(static_cast<int>(type)), IsSecure(true) {}

    int Number;
    bool IsSecure;
};

// A record of any class, or none. Copies share it, so its address tells one request from an equal one.
class MessageBody {
public:
    MessageBody() = default;
    template <class Record>
    explicit MessageBody(Record record) : _held(std::make_shared<Held<Record>>(std::move(record))) {}

    // Null unless it is of that class or derives from it.
    template <class Record>
    Record* As() const {
        return dynamic_cast<Record*>(_held.get());
    }
    const std::type_info* GetClass() const { return _held ? &_held->GetClass() : nullptr; }
    std::string Write(Omit omit) const { return _held ? _held->Write(omit) : "{}"; }

private:
    struct AnyHeld {
        virtual ~AnyHeld() = default;
        virtual const std::type_info& GetClass() const = 0;
        virtual std::string Write(Omit omit) const = 0;
    };
    template <class Record>
    struct Held final : AnyHeld, Record {
        explicit Held(Record record) : Record(std::move(record)) {}
        const std::type_info& GetClass() const override { return typeid(Record); }
        std::string Write([[maybe_unused]] Omit omit) const override {
            if constexpr (IsRecord<Record>) return WriteJson<Record>(*this, omit);
            return "{}";
        }
    };

    std::shared_ptr<AnyHeld> _held;
};

class Message {
public:
    bool Is(MessageType type) const { return RequestType == type.Number && IsSecure == type.IsSecure; }
    template <class Record>
    const Record* As() const {
        return Body.As<Record>();
    }
    template <class Record>
    Record* As() {
        return Body.As<Record>();
    }

    int RequestType = 0;
    bool IsSecure = false;  // follows from the channel, so it is in no text
    MessageBody Body;

protected:
    Message() = default;
    Message(MessageType type, MessageBody body)
        : RequestType(type.Number), IsSecure(type.IsSecure), Body(std::move(body)) {}

    std::string NameClass(std::string_view withoutRecord) const;
    std::string WriteWith(std::string envelope, Omit omit) const;
};

class Request : public Message {
public:
    Request() = default;
    template <class Record>
    requires std::is_enum_v<decltype(Record::RequestType)> Request(Record record)
        : Request(Record::RequestType, std::move(record)) {}
    explicit Request(MessageType type) : Message(type, {}) {}  // a bare one
    template <class Record>
    Request(MessageType type, Record record) : Message(type, MessageBody(std::move(record))) {}

    // A secure one is ASCII, with escapes for all other letters.
    std::string Serialize(Omit omit = Omit::Absent) const;
    std::string GetClassName() const { return NameClass("Vantrell::Game::Request"); }

    std::optional<int> SequenceNumber;  // given when it is sent over TCP

    static constexpr auto Fields() {
        return FieldList(Field("m", &Request::RequestType), Field("sq", &Request::SequenceNumber));
    }
};

class Response : public Message {
public:
    Response() = default;

    // What a server makes: answers that echo type and number of their request, and news that nobody asked for.
    static Response To(const Request& request, int errorCode = 0);
    template <class Record>
    requires std::is_class_v<Record>
    static Response To(const Request& request, Record record) {
        Response response = To(request);
        response.Body = MessageBody(std::move(record));
        return response;
    }
    template <class Record>
    static Response Unasked(MessageType type, Record record) {
        return To(Request(type), std::move(record));
    }

    bool Success() const { return ErrorCode == 0; }
    std::string Serialize() const;
    std::string GetClassName() const { return NameClass("Vantrell::Game::Response"); }

    int ErrorCode = 0;
    int SequenceNumber = 0;  // 0 when it comes unasked, or over the secure channel

    static constexpr auto Fields() {
        return FieldList(Field("m", &Response::RequestType), Field("r", &Response::ErrorCode),
                         Field("sq", &Response::SequenceNumber));
    }
};

}  // namespace Vantrell::Game
