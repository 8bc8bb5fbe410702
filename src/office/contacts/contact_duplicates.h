#pragma once
// Window: Remove Duplicate Contact Records: exact copies of a contact go, and their students get the one that stays.

void RemoveDuplicateContacts();       // the command
void RemoveDuplicateContactsStart();  // without its questions
