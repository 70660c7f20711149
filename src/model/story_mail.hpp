// The mails of the tutorial's story, a part of the session. On the story's map the mail window shows these,
// and asks no server for anything.
#pragma once

#include "model/mail.hpp"

struct StoryMailbox
{
    Mailbox dummyMailList;
};
