// What the entry point answers, on either channel.
#include "foundation/json/read_json.h"
#include "fuzz/target.h"
#include "model/messages/request_maps.h"
#include "support/sample_login.h"

namespace Vantrell::Fuzz {

namespace {

using namespace Game;

// One login and an answer to each type of request in both maps. Each answer passes through Parse
// and Serialize, so the samples have the form that the maps write themselves.
std::vector<Bytes> SampleAnswers() {
    std::vector<Bytes> samples{BytesOf(SampleLogin)};
    for (const RequestMapping* mapping : {&RequestMaps::Normal, &RequestMaps::Secure}) {
        for (const RequestMapping::Row& row : mapping->GetRows()) {
            samples.push_back(BytesOf(mapping->Parse(Response::To(Request(row.Type)).Serialize()).Serialize()));
        }
    }
    return samples;
}

// Whatever is read can be written and read again.
void ParseAnswer(ByteView input) {
    for (const RequestMapping* mapping : {&RequestMaps::Normal, &RequestMaps::Secure}) {
        std::string written;
        try {
            written = mapping->Parse(TextOf(input)).Serialize();
        } catch (const JsonError&) {
            // Refusal by one map is fine and must not keep the other from trying the same input.
            continue;
        }
        // Outside the try on purpose of the check: a JsonError here escapes, since what Serialize
        // wrote has to be readable.
        mapping->Parse(written);
    }
}

// Initialising the constant is what registers the target, before main runs.
const bool answers = Register("answers", {SampleAnswers, ParseAnswer, true});

}  // namespace

}  // namespace Vantrell::Fuzz
