#pragma once
// Window: Remove Duplicate Contact Records: deletes exact copies of a contact, and gives their students the one kept.

void RemoveDuplicateContacts();       // the command
void RemoveDuplicateContactsStart();  // without its questions
