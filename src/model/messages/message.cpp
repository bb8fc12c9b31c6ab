/*
 * Writes a message as one flat JSON object by joining the texts of envelope and record, escapes
 * secure requests to ASCII, and makes responses that copy type, channel and number from their
 * request.
 */
#include "model/messages/message.h"

#include "foundation/format.h"
#include "foundation/text/class_name.h"
#include "foundation/text/unicode.h"

namespace Vantrell::Game {

namespace {

// Letters beyond ASCII stand only inside JSON's texts, where an escape means the same.
std::string ToAscii(std::string_view json) {
    std::string ascii;
    for (const char16_t unit : ToUtf16(json)) {
        ascii += unit < 0x80 ? std::string(1, static_cast<char>(unit)) : Format("\\u{0:X4}", int{unit});
    }
    return ascii;
}

}  // namespace

std::string Message::NameClass(std::string_view withoutRecord) const {
    return Body.GetClass() ? NameOfClass(*Body.GetClass()) : std::string(withoutRecord);
}

std::string Message::WriteWith(std::string envelope, Omit omit) const {
    const std::string record = Body.Write(omit);
    if (record == "{}") return envelope;
    envelope.back() = ',';
    // Skips the record's opening brace: {"m":5} and {"a":1} become {"m":5,"a":1}. An empty record
    // has returned above, as it would leave a comma before the closing brace.
    return envelope.append(record, 1);
}

std::string Request::Serialize(Omit omit) const {
    const std::string json = WriteWith(WriteJson(*this, omit), omit);
    return IsSecure ? ToAscii(json) : json;
}

Response Response::To(const Request& request, int errorCode) {
    Response response;
    response.RequestType = request.RequestType;
    response.IsSecure = request.IsSecure;
    response.SequenceNumber = request.SequenceNumber.value_or(0);
    response.ErrorCode = errorCode;
    return response;
}

std::string Response::Serialize() const { return WriteWith(WriteJson(*this), Omit::Absent); }

}  // namespace Vantrell::Game
