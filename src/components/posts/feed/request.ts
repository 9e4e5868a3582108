export { sendRequest, type Request } from '@/core/request'
